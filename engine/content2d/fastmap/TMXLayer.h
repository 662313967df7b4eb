// A tile layer for large maps: only the tiles in the window are drawn, and as long as the same ones are there, nothing
// is computed or sent to GL. A tile that getTileAt makes a sprite is an ordinary child.
#pragma once
#include <map>
#include <memory>

#include "engine/content2d/tilemap/TileLayer.h"
#include "engine/scene/core/Node.h"

namespace engine {
class TMXLayerInfo;
class TMXMapInfo;
}  // namespace engine

namespace engine::experimental {

class TMXLayer : public TileLayer<Node> {
 public:
  // The tileset may be null: the first tile that is set chooses one. Null without layer or map.
  static TMXLayer* create(TMXTilesetInfo* tileset, TMXLayerInfo* layer, TMXMapInfo* map);
  TMXLayer();
  ~TMXLayer() override;
  bool initWithTilesetInfo(TMXTilesetInfo* tileset, TMXLayerInfo* layer, TMXMapInfo* map);
  std::string getDescription() const override;

  // ---- Cells: those outside the layer read as 0 and are never set ----
  void setupTiles();  // reads the layer's settings for drawing
  std::uint32_t getTileGIDAt(const Vec2& cell, std::uint32_t* flags = nullptr) const;
  void setTileGID(std::uint32_t gid, const Vec2& cell, std::uint32_t flags = 0);  // 0 removes the tile
  void removeTileAt(const Vec2& cell) { setTileGID(0, cell); }

  // ---- Sprites ----
  Sprite* getTileAt(const Vec2& cell);  // the same one for the same cell; not flipped. Null for an empty cell
  void setupTileSprite(Sprite* sprite, const Vec2& cell, std::uint32_t gid) const;
  void removeChild(Node* child, bool cleanup = true) override;  // and its tile
  void removeAllChildrenWithCleanup(bool cleanup) override;

  using Node::draw;
  void draw(Renderer* renderer, const Mat4& transform, unsigned flags) override;

 protected:
  void gridChanged() override;

 private:
  struct Window {  // a range of cells; both ends are one past the last
    int left = 0, top = 0, right = 0, bottom = 0;
    bool operator==(const Window&) const = default;
  };
  class View;
  bool useTexture();
  void setCell(int index, std::uint32_t gid);
  Window wholeLayer() const;
  Window visibleCells(const Mat4& transform) const;
  template <class Function>
  void forEachTile(const Window& window, Function function) const;

  struct SpriteCell {
    Sprite* sprite;  // a child
    std::uint32_t gid;
  };
  std::map<int, SpriteCell> spriteCells;  // by cell, whose entry in the grid is 0
  RefPtr<Texture2D> texture;
  unsigned version = 1;  // of what there is to draw
  // Several cameras may look at the layer within one frame, each with a view of its own.
  std::vector<std::unique_ptr<View>> views;
  std::size_t nextView = 0;
  unsigned lastFrame = 0;
};

}  // namespace engine::experimental
