// The cells of a tile layer, and where and how a tile is drawn: the rules that both kinds of layer nodes share.
// Cells are counted from 0, to the right and downwards; a cell outside the layer reads as 0. Places are in points, in
// the layer, at the lower left corner of a tile.
#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "engine/content2d/tilemap/TMXTilesetInfo.h"
#include "engine/foundation/base/RefPtr.h"
#include "engine/foundation/base/Value.h"
#include "engine/foundation/base/Vector.h"
#include "engine/foundation/base/numbers.h"
#include "engine/foundation/math/Vertex.h"

namespace engine {

class GLProgram;
class Node;
class Sprite;
class Texture2D;
class TMXLayerInfo;
class TMXMapInfo;

struct TileGrid {
  void read(TMXTilesetInfo* tileset, const TMXLayerInfo& layer, const TMXMapInfo& map);

  // ---- Cells ----
  int columns() const { return toInt(layerSize.width); }
  int rows() const { return toInt(layerSize.height); }
  int indexOf(const Vec2& cell) const;  // row by row from the top; -1 outside
  std::uint32_t at(int index) const { return std::size_t(index) < tiles.size() ? tiles[std::size_t(index)] : 0; }
  void set(int index, std::uint32_t gid);  // nothing outside
  void setAll(std::vector<std::uint32_t> gids);
  bool draws(std::uint32_t gid) const;  // whether the tileset has such a tile

  // ---- Places ----
  Vec2 positionAt(const Vec2& cell) const;
  int vertexZAt(const Vec2& cell) const;
  Vec2 offset(const Vec2& tiles) const;  // of the whole layer in the map
  Size contentSize() const;

  // ---- Drawing ----
  Texture2D* loadTexture();                   // the tileset's picture; null, and no tileset, when there is none
  bool chooseTileset(std::uint32_t gid);      // for a layer without one; false when no tileset holds the gid
  Rect textureRect(std::uint32_t gid) const;  // points
  void writeQuad(std::uint32_t gid, const Vec2& cell, const Color4B& color, PositionColorTexQuad* quad) const;
  void placeSprite(Sprite* sprite, const Vec2& cell, std::uint32_t gid, std::uint8_t opacity) const;
  // Reads the layer's "cc_vertexz" and "cc_alpha_func". The latter needs a program, which all layers share: tell it
  // this layer's limit before each drawing.
  void applyEngineProperties(Node* node);
  void sendAlphaLimit(GLProgram* program) const;

  std::string layerName;
  Size layerSize;                    // in tiles
  Size mapTileSize;                  // in pixels
  std::vector<std::uint32_t> tiles;  // gids; empty in a layer without data, until one is set
  std::size_t cellCount = 0;
  RefPtr<TMXTilesetInfo> tileSet;  // null for an empty layer
  Vector<TMXTilesetInfo*> mapTilesets;
  int orientation = 0;  // TMXOrientation
  ValueMap properties;
  RefPtr<GLProgram> alphaProgram;  // null unless texels up to the limit are left out
  int alphaLocation = -1;
  float alphaLimit = 0;
  int fixedVertexZ = 0;      // of all tiles, unless
  bool autoVertexZ = false;  // lower rows are nearer
};

}  // namespace engine
