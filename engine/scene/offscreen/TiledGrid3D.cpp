/*
 * Builds a grid whose tiles can move apart, since each has four vertices of its own rather than
 * corners shared with its neighbours. The vertices are laid out column by column, and tile lookup
 * relies on that same order. Changes go to the current vertices, while original positions are read
 * from a separate array.
 */
#include "engine/scene/offscreen/TiledGrid3D.h"

#include <algorithm>
#include <limits>

#include "engine/foundation/base/make.h"

namespace engine {

TiledGrid3D* TiledGrid3D::create(const Size& size) { return make<TiledGrid3D, sized>(size); }
TiledGrid3D* TiledGrid3D::create(const Size& size, Texture2D* texture, bool flipped) {
  return make<TiledGrid3D, sized>(size, texture, flipped);
}

void TiledGrid3D::calculateVertexPoints() {
  // Keeps the multiplication by 4 below from overflowing.
  constexpr std::int64_t most = std::numeric_limits<std::int64_t>::max() / 4;
  const std::int64_t cells = std::int64_t(toInt(gridSize.width)) * toInt(gridSize.height);
  if (!start(4 * std::clamp<std::int64_t>(cells, 0, most))) return;
  for (int x = 0; x < columns; ++x) {
    for (int y = 0; y < rows; ++y) {
      int first = int(vertices.size());
      // Bottom left, bottom right, top left, top right: setTile relies on this order.
      for (int top : {0, 1})
        for (int right : {0, 1}) vertices.emplace_back(float(x + right) * step.x, float(y + top) * step.y, 0.0f);
      addCell(first, first + 1, first + 2, first + 1, first + 2, first + 3);
    }
  }
  finish();
}

int TiledGrid3D::indexOf(const Vec2& position) const {
  int x = toInt(position.x), y = toInt(position.y);
  bool inside = hasShape() && x >= 0 && y >= 0 && x < columns && y < rows;
  // With 3 rows, tile (2, 1) starts at 4 * (2 * 3 + 1) = 28.
  return inside ? 4 * (x * rows + y) : -1;
}

void TiledGrid3D::setTile(const Vec2& position, const TileQuad& tile) {
  int index = indexOf(position);
  // Positions outside the grid are ignored.
  if (index < 0) return;
  Vec3* corners = &vertices[std::size_t(index)];
  corners[0] = tile.bottomLeft;
  corners[1] = tile.bottomRight;
  corners[2] = tile.topLeft;
  corners[3] = tile.topRight;
}

TileQuad TiledGrid3D::getOriginalTile(const Vec2& position) const {
  int index = indexOf(position);
  if (index < 0) return {};
  const Vec3* corners = &originals[std::size_t(index)];
  return {corners[0], corners[1], corners[2], corners[3]};
}

}  // namespace engine
