// The quad that shows one cell of a texture: a letter, or a cell of a grid.
#pragma once
#include "engine/foundation/math/Geometry.h"
#include "engine/foundation/math/Vertex.h"

namespace engine {

// `place` in the node; `cell` and `texture` in one unit, the cell from the texture's upper left corner.
inline PositionColorTexQuad cellQuad(const Rect& place, const Rect& cell, const Size& texture, const Color4B& color) {
  float left = cell.origin.x / texture.width, right = left + cell.size.width / texture.width;
  float top = cell.origin.y / texture.height, bottom = top + cell.size.height / texture.height;
  return {.topLeft = {{place.getMinX(), place.getMaxY(), 0}, color, {left, top}},
          .bottomLeft = {{place.getMinX(), place.getMinY(), 0}, color, {left, bottom}},
          .topRight = {{place.getMaxX(), place.getMaxY(), 0}, color, {right, top}},
          .bottomRight = {{place.getMaxX(), place.getMinY(), 0}, color, {right, bottom}}};
}

}  // namespace engine
