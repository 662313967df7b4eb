/*
 * Turns a gid into its tile's rectangle in the picture, counting row by row.
 */
#include "engine/content2d/tilemap/TMXTilesetInfo.h"

#include "engine/foundation/base/numbers.h"

namespace engine {

Rect TMXTilesetInfo::getRectForGID(std::uint32_t gid) const {
  const std::uint32_t number = (gid & TMXTileFlag::GidMask) - firstGid;
  const float stepX = tileSize.width + float(spacing), stepY = tileSize.height + float(spacing);
  // No spacing follows a row's last tile, so one is added: width 100, tiles of 32, spacing and
  // margin 1 give 99 / 33 = 3.
  const std::uint32_t columns = toUint((imageSize.width - float(margin) * 2 + float(spacing)) / stepX);
  const std::uint32_t column = columns ? number % columns : number, row = columns ? number / columns : 0;
  return {Vec2(float(margin) + float(column) * stepX, float(margin) + float(row) * stepY), tileSize};
}

}  // namespace engine
