// A tile map as tile editors save it: TMXTiledMap::create("level.tmx"). Its visible layers are TMXLayer children.
#pragma once
#include "engine/content2d/tilemap/TiledMap.h"

namespace engine {

class TMXLayer;

class TMXTiledMap : public TiledMap {
 public:
  static TMXTiledMap* create(const std::string& tmxFile);  // null when it cannot be read
  static TMXTiledMap* createWithXML(const std::string& text, const std::string& resourcePath);
  std::string getDescription() const override;

  TMXLayer* getLayer(const std::string& name) const;  // null when there is none

 protected:
  Node* makeLayer(TMXTilesetInfo* tileset, TMXLayerInfo* layer, TMXMapInfo* map) override;
};

}  // namespace engine
