#include "engine/content2d/fastmap/TMXTiledMap.h"

#include "engine/content2d/fastmap/TMXLayer.h"
#include "engine/foundation/base/make.h"
#include "engine/foundation/text/StringUtils.h"

namespace engine::experimental {

TMXTiledMap* TMXTiledMap::create(const std::string& tmxFile) {
  return make<TMXTiledMap, &TiledMap::initWithTMXFile>(tmxFile);
}

TMXTiledMap* TMXTiledMap::createWithXML(const std::string& text, const std::string& resourcePath) {
  return make<TMXTiledMap, &TiledMap::initWithXML>(text, resourcePath);
}

std::string TMXTiledMap::getDescription() const {
  return StringUtils::format("<FastTMXTiledMap | Tag = %d, Layers = %d", tag, int(getChildrenCount()));
}

TMXLayer* TMXTiledMap::getLayer(const std::string& layerName) const {
  for (Node* child : getChildren())
    if (auto* layer = dynamic_cast<TMXLayer*>(child); layer && layer->getLayerName() == layerName) return layer;
  return nullptr;
}

Node* TMXTiledMap::makeLayer(TMXTilesetInfo* tileset, TMXLayerInfo* info, TMXMapInfo* map) {
  TMXLayer* layer = TMXLayer::create(tileset, info, map);
  if (layer) layer->setupTiles();
  return layer;
}

}  // namespace engine::experimental
