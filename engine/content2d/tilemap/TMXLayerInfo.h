// One tile layer of a map file.
#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "engine/foundation/base/Ref.h"
#include "engine/foundation/base/Value.h"
#include "engine/foundation/math/Geometry.h"

namespace engine {

class TMXLayerInfo : public Ref {
 public:
  const ValueMap& getProperties() const { return properties; }
  void setProperties(const ValueMap& value) { properties = value; }

  std::string name;
  Size layerSize;                    // in tiles
  std::vector<std::uint32_t> tiles;  // gids, row by row from the top; empty for a layer without data
  bool visible = true;
  std::uint8_t opacity = 255;
  Vec2 offset;  // in tiles
  ValueMap properties;
};

}  // namespace engine
