// A map whose cells are the pixels of a TGA picture: the red value is the number of the tile in the tile sheet, 0 is an
// empty cell. Row 0 is the lowest one. Maps of tile editors are TMXTiledMap.
#pragma once
#include <optional>
#include <unordered_map>

#include "engine/renderer/image/Tga.h"
#include "engine/scene/sprite/AtlasNode.h"

namespace engine {

class TileMapAtlas : public AtlasNode {
 public:
  // Null when a file isn't there, or the map isn't a picture of 24 or 32 bits.
  static TileMapAtlas* create(const std::string& tileFile, const std::string& mapFile, int tileWidth, int tileHeight);
  bool initWithTileFile(const std::string& tileFile, const std::string& mapFile, int tileWidth, int tileHeight);

  Color3B getTileAt(const Vec2& cell) const;             // black outside
  void setTile(const Color3B& color, const Vec2& cell);  // only cells that are not empty can be changed
  void releaseMap() { map.reset(); }                     // from now on it is only drawn

  void updateAtlasValues() override;

 private:
  std::ptrdiff_t pixelOf(const Vec2& cell) const;  // its first byte; -1 outside
  void writeCellQuad(int x, int y, int tile, int atlasIndex);

  std::optional<TGAImage> map;
  std::unordered_map<std::ptrdiff_t, int> quadOfPixel;  // of the cells that were not empty at first
};

}  // namespace engine
