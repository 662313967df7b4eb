// A tile map as tile editors save it: TMXTiledMap::create("level.tmx"). Its visible layers are TMXLayer children.
#pragma once
#include "engine/content2d/tilemap/LayeredMap.h"
#include "engine/content2d/tilemap/TMXLayer.h"

namespace engine {

class TMXTiledMap : public LayeredMap<TMXTiledMap, TMXLayer> {
 public:
  std::string getDescription() const override;
};

}  // namespace engine
