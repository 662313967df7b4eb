// A tile map for large worlds: as engine::TMXTiledMap, with layers that only draw what is in the window.
#pragma once
#include "engine/content2d/fastmap/TMXLayer.h"
#include "engine/content2d/tilemap/LayeredMap.h"

namespace engine::experimental {

class TMXTiledMap : public LayeredMap<TMXTiledMap, TMXLayer> {
 public:
  std::string getDescription() const override;
};

}  // namespace engine::experimental
