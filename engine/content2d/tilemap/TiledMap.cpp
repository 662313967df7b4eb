/*
 * Builds a node tree from a parsed tile map, whether it comes from a file or from XML text. Both
 * ways end in build(), which copies the map's data into the node, picks a tileset for each visible
 * layer and leaves making the layer node to the subclass through makeLayer(). The later queries
 * read only the copied data.
 */
#include "engine/content2d/tilemap/TiledMap.h"

#include <algorithm>

#include "engine/content2d/tilemap/TMXMapInfo.h"

namespace engine {

bool TiledMap::initWithTMXFile(const std::string& tmxFile) { return build(TMXMapInfo::create(tmxFile)); }

bool TiledMap::initWithXML(const std::string& text, const std::string& resourcePath) {
  return build(TMXMapInfo::createWithXML(text, resourcePath));
}

bool TiledMap::build(TMXMapInfo* map) {
  if (!map) return false;
  mapSize = map->getMapSize();
  tileSize = map->getTileSize();
  mapOrientation = map->getOrientation();
  objectGroups = map->getObjectGroups();
  properties = map->getProperties();
  tileProperties = map->getTileProperties();

  Size size;
  int order = 0;
  for (TMXLayerInfo* info : map->getLayers()) {
    if (!info->visible) continue;
    // A layer is drawn from one tileset: the last one of which it has a tile.
    std::uint32_t highest = 0;
    // The flag bits are masked off first, or a flipped tile would count as a huge gid. With
    // tilesets for gids 1 to 100 and 101 to 200, a layer with tiles 5 and 120 gets the second, and
    // tile 5 causes the message below.
    for (std::uint32_t gid : info->tiles) highest = std::max(highest, gid & TMXTileFlag::GidMask);
    TMXTilesetInfo* tileset = nullptr;
    for (TMXTilesetInfo* candidate : map->getTilesets())
      if (candidate->holds(highest)) tileset = candidate;
    if (tileset && std::ranges::any_of(info->tiles, [&](std::uint32_t gid) {
          return (gid & TMXTileFlag::GidMask) && !tileset->holds(gid);
        }))
      map->tellOfDifference("the layer " + info->name + " shows the tiles of one tileset only: " + tileset->name);
    Node* layer = makeLayer(tileset, info, map);
    if (!layer) continue;
    addChild(layer, order, order);
    // Counts only layers that were really added, so z-orders and tags have no gaps: if the second
    // of three layers is hidden, the third gets 1.
    ++order;
    size = {std::max(size.width, layer->getContentSize().width), std::max(size.height, layer->getContentSize().height)};
  }
  setContentSize(size);
  return true;
}

TMXObjectGroup* TiledMap::getObjectGroup(const std::string& groupName) const {
  for (TMXObjectGroup* group : objectGroups)
    if (group->getGroupName() == groupName) return group;
  return nullptr;
}

Value TiledMap::getProperty(const std::string& propertyName) const { return valueOf(properties, propertyName); }

Value TiledMap::getPropertiesForGID(int gid) const { return valueOf(tileProperties, gid); }

}  // namespace engine
