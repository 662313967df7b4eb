/*
 * Turns the pixels of a TGA picture into quads of a texture atlas, one for each pixel whose red
 * byte isn't 0. Loading counts those pixels, sets up the atlas for that many, then walks the map
 * to hand out the quads and notes in quadOfPixel which pixel got which. Later changes look the
 * quad up there, so a cell can show another tile but never gains a quad. Once the map is released,
 * cells read as black and changes do nothing.
 */
#include "engine/content2d/tilemap/TileMapAtlas.h"

#include <cmath>

#include "engine/foundation/base/make.h"
#include "engine/foundation/base/numbers.h"
#include "engine/foundation/base/tellMistake.h"
#include "engine/foundation/math/Vertex.h"
#include "engine/platform/files/FileUtils.h"
#include "engine/renderer/texture/Texture2D.h"
#include "engine/renderer/texture/TextureAtlas.h"

namespace engine {

TileMapAtlas* TileMapAtlas::create(const std::string& tileFile, const std::string& mapFile, int width, int height) {
  return make<TileMapAtlas, &TileMapAtlas::initWithTileFile>(tileFile, mapFile, width, height);
}

bool TileMapAtlas::initWithTileFile(const std::string& tileFile, const std::string& mapFile, int width, int height) {
  map = tgaLoad(FileUtils::getInstance()->fullPathForFilename(mapFile));
  if (!map || map->pixelDepth < 24) {
    map.reset();
    tellMistake("TileMapAtlas: " + mapFile + " is no TGA picture of 24 or 32 bits");
    return false;
  }
  int filled = 0;
  // Steps by whole pixels, 3 bytes at 24 bits and 4 at 32, so only red bytes are tested.
  // updateAtlasValues() skips cells by the same test, which keeps its quad indices below this
  // count.
  for (std::size_t i = 0; i < map->pixels.size(); i += std::size_t(map->pixelDepth / 8)) filled += map->pixels[i] != 0;
  if (!AtlasNode::initWithTileFile(tileFile, width, height, filled)) return false;
  updateAtlasValues();
  setContentSize({float(map->width * itemWidth), float(map->height * itemHeight)});
  return true;
}

// Rounds down before the range check, so that x = -0.5 becomes column -1 and is outside, where
// truncation would make it column 0. In a map 10 cells wide with 32 bits, cell {3, 2} gives (2 *
// 10 + 3) * 4 = 92.
std::ptrdiff_t TileMapAtlas::pixelOf(const Vec2& cell) const {
  if (!map) return -1;
  const int x = toInt(std::floor(cell.x)), y = toInt(std::floor(cell.y));
  if (x < 0 || y < 0 || x >= map->width || y >= map->height) return -1;
  return (std::ptrdiff_t(y) * map->width + x) * (map->pixelDepth / 8);
}

Color3B TileMapAtlas::getTileAt(const Vec2& cell) const {
  const std::ptrdiff_t at = pixelOf(cell);
  if (at < 0) return {};
  const std::uint8_t* pixel = &map->pixels[std::size_t(at)];
  return {pixel[0], pixel[1], pixel[2]};
}

void TileMapAtlas::setTile(const Color3B& color, const Vec2& cell) {
  const std::ptrdiff_t at = pixelOf(cell);
  if (at < 0 || !map->pixels[std::size_t(at)]) return;
  std::uint8_t* pixel = &map->pixels[std::size_t(at)];
  pixel[0] = color.r;
  pixel[1] = color.g;
  pixel[2] = color.b;
  auto quad = quadOfPixel.find(at);
  if (quad != quadOfPixel.end()) writeCellQuad(int(std::floor(cell.x)), int(std::floor(cell.y)), color.r, quad->second);
}

void TileMapAtlas::updateAtlasValues() {
  if (!map) return;
  int next = 0;
  for (int x = 0; x < map->width; ++x)
    for (int y = 0; y < map->height; ++y) {
      const std::ptrdiff_t at = pixelOf(Vec2(float(x), float(y)));
      const int tile = map->pixels[std::size_t(at)];
      if (!tile) continue;
      quadOfPixel[at] = next;
      writeCellQuad(x, y, tile, next++);
    }
}

void TileMapAtlas::writeCellQuad(int x, int y, int tile, int atlasIndex) {
  if (!getTexture()) return;
  const Size size{float(itemWidth), float(itemHeight)};
  // With 8 tiles in a row of the sheet, tile 10 is at column 2, row 1. The test for 0 prevents a
  // division by zero.
  const int column = itemsPerRow ? tile % itemsPerRow : tile, row = itemsPerRow ? tile / itemsPerRow : 0;
  const Rect place({float(x) * size.width, float(y) * size.height}, size);
  const Rect cell({float(column) * size.width, float(row) * size.height}, size);
  const Color4B color(displayedColor.r, displayedColor.g, displayedColor.b, displayedOpacity);
  const PositionColorTexQuad quad = cellQuad(place, cell, getTexture()->getContentSize(), color);
  textureAtlas->updateQuad(&quad, atlasIndex);
}

}  // namespace engine
