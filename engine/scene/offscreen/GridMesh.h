// The vertices of a grid: as they are drawn, and as they were before an effect moved them.
#pragma once
#include <cstdint>
#include <vector>

#include "engine/foundation/base/numbers.h"
#include "engine/foundation/math/Vec3.h"
#include "engine/scene/offscreen/GridBase.h"

namespace engine {

class GridMesh : public GridBase {
 public:
  void blit() override;
  void reuse() override;

 protected:
  bool hasShape() const override { return !indices.empty(); }
  void stretch(const Vec2& factors) override;
  bool start(std::int64_t points);  // empties the mesh; false when 16-bit indices cannot reach so many points
  void addCell(int a, int b, int c, int d, int e, int f) {
    for (int point : {a, b, c, d, e, f}) indices.push_back(std::uint16_t(point));
  }
  void finish();

  int columns = 0, rows = 0;  // cells of the mesh as it stands
  std::vector<Vec3> vertices, originals;

 private:
  std::vector<Vec2> texCoords;
  std::vector<std::uint16_t> indices;
};

}  // namespace engine
