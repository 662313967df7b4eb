// Tells which of many quads can be in the picture, without looking at each: it keeps a box around every few of them,
// and one around every few boxes. That pays where neighbours in the list are neighbours in the world, as the tiles of
// a map are. TextureAtlas uses it.
#pragma once
#include <span>
#include <vector>

#include "engine/foundation/math/Bounds.h"
#include "engine/foundation/math/Vertex.h"
#include "engine/renderer/gl/VertexStream.h"

namespace engine {

class QuadBounds {
 public:
  void measure(std::span<const PositionColorTexQuad> quads);
  // Ascending, and good until the next call. `toPicture` is the projection times the model-view matrix.
  std::span<const QuadRange> showing(const Mat4& toPicture);

 private:
  std::ptrdiff_t count = 0;
  std::vector<Bounds> inner, outer;
  std::vector<QuadRange> ranges;
};

}  // namespace engine
