// Tells which of many quads can be in the picture, without looking at each: it keeps a box around every few of them,
// and one around every few boxes. That pays where neighbours in the list are neighbours in the world, as the tiles of
// a map are. TextureAtlas uses it.
#pragma once
#include <limits>
#include <span>
#include <vector>

#include "engine/foundation/math/Mat4.h"
#include "engine/foundation/math/Vertex.h"
#include "engine/renderer/gl/VertexStream.h"

namespace engine {

class QuadBounds {
 public:
  void measure(std::span<const PositionColorTexQuad> quads);
  // Ascending, and good until the next call. `toPicture` is the projection times the model-view matrix.
  std::span<const QuadRange> showing(const Mat4& toPicture);

 private:
  struct Box {
    void add(const Vec3& point);
    bool isBeside(const Mat4& toPicture) const;

    static constexpr float far = std::numeric_limits<float>::max();
    Vec3 low = {far, far, far}, high = {-far, -far, -far};
  };

  std::ptrdiff_t count = 0;
  std::vector<Box> inner, outer;
  std::vector<QuadRange> ranges;
};

}  // namespace engine
