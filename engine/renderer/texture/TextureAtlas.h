// Quads that share one texture and stay in a GL buffer: what batch nodes, atlas labels, particle batches and tile
// layers edit and draw in one call. Make one with `new` and initWithTexture. Make room with resizeCapacity before
// adding: what would lie outside the capacity changes nothing.
#pragma once
#include <cstddef>
#include <memory>
#include <string>
#include <vector>

#include "engine/foundation/base/Ref.h"
#include "engine/foundation/base/RefPtr.h"
#include "engine/foundation/math/Vertex.h"
#include "engine/renderer/gl/VertexStream.h"

namespace engine {

struct Mat4;
class QuadBounds;
class Texture2D;

class TextureAtlas : public Ref {
 public:
  TextureAtlas();
  ~TextureAtlas() override;
  bool initWithTexture(Texture2D* texture, std::ptrdiff_t capacity);  // false when there is no memory for it
  virtual std::string getDescription() const;

  Texture2D* getTexture() const { return texture; }
  void setTexture(Texture2D* value);
  std::ptrdiff_t getTotalQuads() const { return totalQuads; }
  std::ptrdiff_t getCapacity() const { return std::ptrdiff_t(quads.size()); }
  bool resizeCapacity(std::ptrdiff_t capacity);  // quads past the new capacity are dropped
  PositionColorTexQuad* getQuads();              // for writing: they go to GL again before the next draw

  // ---- Editing ----
  void updateQuad(const PositionColorTexQuad* quad, std::ptrdiff_t index);  // past the end: the quads between are empty
  void insertQuad(const PositionColorTexQuad* quad, std::ptrdiff_t index);
  void removeQuadAtIndex(std::ptrdiff_t index) { removeQuadsAtIndex(index, 1); }
  void removeQuadsAtIndex(std::ptrdiff_t index, std::ptrdiff_t amount);
  void removeAllQuads() { removeQuadsAtIndex(0, totalQuads); }
  void increaseTotalQuadsWith(std::ptrdiff_t amount);
  void fillWithEmptyQuadsFromIndex(std::ptrdiff_t index, std::ptrdiff_t amount);
  // The run then begins at newIndex; what was in its way closes the gap.
  void moveQuadsFromIndex(std::ptrdiff_t oldIndex, std::ptrdiff_t amount, std::ptrdiff_t newIndex);
  void moveQuadsFromIndex(std::ptrdiff_t index, std::ptrdiff_t newIndex);  // all from index on; the total stays

  // ---- Drawing at once, with the current program ----
  void drawQuads() { drawNumberOfQuads(totalQuads, 0); }
  void drawNumberOfQuads(std::ptrdiff_t count, std::ptrdiff_t start);
  // All, but most of those beside the picture cost nothing. Expects the matrix by which the program places them.
  void drawShowingQuads(const Mat4& toPicture);

 private:
  void send();

  RefPtr<Texture2D> texture;
  std::vector<PositionColorTexQuad> quads;  // as many as the capacity
  std::ptrdiff_t totalQuads = 0;            // in use, from the first on
  VertexStream stream = VertexStream(3);
  std::unique_ptr<QuadBounds> bounds;  // null until it is needed
  bool measured = false;               // the bounds are those of what GL has
};

}  // namespace engine
