// What both kinds of tile map nodes share: reading the map, and asking for its parts. Each visible layer is a child.
#pragma once
#include <string>

#include "engine/content2d/tilemap/TMXObjectGroup.h"
#include "engine/foundation/base/Vector.h"
#include "engine/scene/core/Node.h"

namespace engine {

class TMXLayerInfo;
class TMXMapInfo;
class TMXTilesetInfo;

class TiledMap : public Node {
 public:
  bool initWithTMXFile(const std::string& tmxFile);
  bool initWithXML(const std::string& text, const std::string& resourcePath);

  const Size& getMapSize() const { return mapSize; }  // in tiles
  void setMapSize(const Size& size) { mapSize = size; }
  const Size& getTileSize() const { return tileSize; }  // in pixels
  void setTileSize(const Size& size) { tileSize = size; }
  int getMapOrientation() const { return mapOrientation; }  // TMXOrientation
  void setMapOrientation(int orientation) { mapOrientation = orientation; }

  const Vector<TMXObjectGroup*>& getObjectGroups() const { return objectGroups; }
  void setObjectGroups(const Vector<TMXObjectGroup*>& groups) { objectGroups = groups; }
  TMXObjectGroup* getObjectGroup(const std::string& name) const;  // null when there is none

  const ValueMap& getProperties() const { return properties; }
  void setProperties(const ValueMap& value) { properties = value; }
  Value getProperty(const std::string& name) const;  // null values when there is none
  Value getPropertiesForGID(int gid) const;

 protected:
  TiledMap() = default;
  bool build(TMXMapInfo* map);
  // A new layer with its tiles; null leaves it out.
  virtual Node* makeLayer(TMXTilesetInfo* tileset, TMXLayerInfo* layer, TMXMapInfo* map) = 0;

 private:
  Size mapSize, tileSize;
  int mapOrientation = 0;
  Vector<TMXObjectGroup*> objectGroups;
  ValueMap properties;
  ValueMapIntKey tileProperties;
};

}  // namespace engine
