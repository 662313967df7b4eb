// What both kinds of tile map nodes do with their own kind of layer. Map is the class that extends this one.
#pragma once
#include "engine/content2d/tilemap/TiledMap.h"
#include "engine/foundation/base/make.h"

namespace engine {

template <class Map, class Layer>
class LayeredMap : public TiledMap {
 public:
  // Both are null when the map cannot be read.
  static Map* create(const std::string& tmxFile) { return make<Map, &TiledMap::initWithTMXFile>(tmxFile); }
  static Map* createWithXML(const std::string& text, const std::string& resourcePath) {
    return make<Map, &TiledMap::initWithXML>(text, resourcePath);
  }

  Layer* getLayer(const std::string& layerName) const {  // null when there is none
    for (Node* child : getChildren())
      if (auto* layer = dynamic_cast<Layer*>(child); layer && layer->getLayerName() == layerName) return layer;
    return nullptr;
  }

 protected:
  Node* makeLayer(TMXTilesetInfo* tileset, TMXLayerInfo* info, TMXMapInfo* map) override {
    Layer* layer = Layer::create(tileset, info, map);
    if (layer) layer->setupTiles();
    return layer;
  }
};

}  // namespace engine
