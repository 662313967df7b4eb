/*
 * Describes a map by its tag and its number of children, whatever kind they are.
 */
#include "engine/content2d/fastmap/TMXTiledMap.h"

#include "engine/foundation/text/StringUtils.h"

namespace engine::experimental {

std::string TMXTiledMap::getDescription() const {
  return StringUtils::format("<FastTMXTiledMap | Tag = %d, Layers = %d", tag, int(getChildrenCount()));
}

}  // namespace engine::experimental
