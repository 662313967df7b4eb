// A tileset of a tile map: one picture with equal tiles in rows, numbered from firstGid on. A tile's number, its gid,
// carries how the tile is turned in its highest bits.
#pragma once
#include <cstdint>
#include <string>

#include "engine/foundation/base/Ref.h"
#include "engine/foundation/math/Geometry.h"

namespace engine {

namespace TMXTileFlag {
inline constexpr std::uint32_t FlipHorizontal = 0x80000000, FlipVertical = 0x40000000;
inline constexpr std::uint32_t FlipDiagonal = 0x20000000;  // rows become columns, before the other two
inline constexpr std::uint32_t FlagsMask = 0xe0000000, GidMask = 0x1fffffff;
}  // namespace TMXTileFlag

class TMXTilesetInfo : public Ref {
 public:
  Rect getRectForGID(std::uint32_t gid) const;  // in the picture: pixels, from the top; needs imageSize
  bool holds(std::uint32_t gid) const {         // as far as the first gid tells
    std::uint32_t id = gid & TMXTileFlag::GidMask;
    return id != 0 && id >= firstGid;
  }

  std::string name;
  std::uint32_t firstGid = 0;
  Size tileSize;                 // pixels, like all that follows
  int spacing = 0, margin = 0;   // between the tiles, and around all of them
  std::string sourceImage;       // path of the picture, looked for beside the map
  std::string alternativeImage;  // beside the tileset's own file, when it has one
  Size imageSize;                // known once the picture is loaded
};

}  // namespace engine
