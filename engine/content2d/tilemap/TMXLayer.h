// A tile layer whose tiles all stay in one texture atlas and are drawn in one call. Its cells can be changed at any
// time; getTileAt makes a tile a sprite, for actions. For large maps that scroll see engine/content2d/fastmap.
#pragma once
#include <map>

#include "engine/content2d/tilemap/TileLayer.h"
#include "engine/renderer/queue/CustomCommand.h"
#include "engine/scene/sprite/SpriteBatchNode.h"

namespace engine {

class TMXLayer : public TileLayer<SpriteBatchNode> {
 public:
  // The tileset may be null: the first tile that is set chooses one. Null without layer or map.
  static TMXLayer* create(TMXTilesetInfo* tileset, TMXLayerInfo* layer, TMXMapInfo* map);
  TMXLayer();
  ~TMXLayer() override;
  bool initWithTilesetInfo(TMXTilesetInfo* tileset, TMXLayerInfo* layer, TMXMapInfo* map);
  std::string getDescription() const override;

  // ---- Cells: those outside the layer read as 0 and are never set ----
  void setupTiles();  // draws the cells anew; what getTileAt gave leaves the layer
  std::uint32_t getTileGIDAt(const Vec2& cell, std::uint32_t* flags = nullptr) const;
  void setTileGID(std::uint32_t gid, const Vec2& cell, std::uint32_t flags = 0);  // 0 removes the tile
  void removeTileAt(const Vec2& cell) { setTileGID(0, cell); }
  void setTiles(std::vector<std::uint32_t> tiles);  // one for each cell; setupTiles shows them
  void releaseMap();                                // from now on the layer is only drawn

  // ---- Sprites ----
  Sprite* getTileAt(const Vec2& cell);  // the same one for the same cell; not flipped. Null for an empty cell
  void setupTileSprite(Sprite* sprite, const Vec2& cell, std::uint32_t gid) const;
  using SpriteBatchNode::addChild;
  void addChild(Node*, int, int) override {}  // sprites come from getTileAt alone
  void addChild(Node*, int, const std::string&) override {}
  void removeChild(Node* child, bool cleanup = true) override;  // and its tile
  void removeAllChildrenWithCleanup(bool cleanup) override;     // and their tiles
  void sortAllChildren() override {}                            // the atlas is in the order of the cells
  bool accepts(const Node* child) const override;
  void closeGaps() const override;

  using SpriteBatchNode::draw;
  void draw(Renderer* renderer, const Mat4& transform, unsigned flags) override;

 private:
  bool useTexture();
  std::ptrdiff_t quadOf(int cell) const;  // its place in the atlas; -1: the cell has none
  void writeQuad(int cell, PositionColorTexQuad* quad) const;
  void showTile(int cell);
  void hideTile(int cell);
  void dropSprite(int cell);  // and its tile; it is still a child

  mutable std::vector<int> quadCells;  // the cell of each quad in the atlas, ascending
  std::map<int, Sprite*> sprites;      // by cell: the children
  // Their quads, and their sprites among the descendants, stay until the gaps are closed.
  mutable std::vector<int> hiddenCells;
  CustomCommand alphaCommand;
  std::uint8_t tileOpacity = 0;  // of the file; the node's own is another
};

}  // namespace engine
