// What both kinds of tile layer nodes let games ask and set. Base is the node that they extend.
#pragma once
#include "engine/content2d/tilemap/TileGrid.h"

namespace engine {

template <class Base>
class TileLayer : public Base {
 public:
  const std::string& getLayerName() const { return grid.layerName; }
  void setLayerName(const std::string& name) { grid.layerName = name; }
  const Size& getLayerSize() const { return grid.layerSize; }  // in tiles
  void setLayerSize(const Size& size) {
    grid.layerSize = size;
    gridChanged();
  }
  const Size& getMapTileSize() const { return grid.mapTileSize; }  // in pixels
  void setMapTileSize(const Size& size) {
    grid.mapTileSize = size;
    gridChanged();
  }
  TMXTilesetInfo* getTileSet() const { return grid.tileSet; }
  void setTileSet(TMXTilesetInfo* tileset) {
    grid.tileSet = tileset;
    gridChanged();
  }
  int getLayerOrientation() const { return grid.orientation; }  // TMXOrientation
  void setLayerOrientation(int orientation) {
    grid.orientation = orientation;
    gridChanged();
  }
  const ValueMap& getProperties() const { return grid.properties; }
  void setProperties(const ValueMap& properties) { grid.properties = properties; }
  Value getProperty(const std::string& name) const { return valueOf(grid.properties, name); }
  Vec2 getPositionAt(const Vec2& cell) const { return grid.positionAt(cell); }

 protected:
  virtual void gridChanged() {}

  TileGrid grid;
};

}  // namespace engine
