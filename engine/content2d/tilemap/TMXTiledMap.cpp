/*
 * Describes a map in one line, by its tag and its number of children.
 */
#include "engine/content2d/tilemap/TMXTiledMap.h"

#include "engine/foundation/text/StringUtils.h"

namespace engine {

std::string TMXTiledMap::getDescription() const {
  return StringUtils::format("<TMXTiledMap | Tag = %d, Layers = %d", tag, int(getChildrenCount()));
}

}  // namespace engine
