// The free-placed objects of one object layer of a map: spawn points, areas, paths. Each object is a map of values with
// "name", "type", "gid", "x", "y", "width", "height" (points; from the map's lower left corner) and its own properties;
// polygons have "points", polylines "polylinePoints" (pixels from the object, downwards).
#pragma once
#include <string>

#include "engine/foundation/base/Ref.h"
#include "engine/foundation/base/Value.h"
#include "engine/foundation/math/Vec2.h"

namespace engine {

class TMXObjectGroup : public Ref {
 public:
  const std::string& getGroupName() const { return groupName; }
  void setGroupName(const std::string& name) { groupName = name; }
  const Vec2& getPositionOffset() const { return positionOffset; }  // pixels
  void setPositionOffset(const Vec2& offset) { positionOffset = offset; }

  const ValueMap& getProperties() const { return properties; }
  ValueMap& getProperties() { return properties; }
  void setProperties(const ValueMap& value) { properties = value; }
  Value getProperty(const std::string& name) const;  // a null value when there is none

  const ValueVector& getObjects() const { return objects; }
  ValueVector& getObjects() { return objects; }
  void setObjects(const ValueVector& value) { objects = value; }
  ValueMap getObject(const std::string& name) const;  // the first of that name; empty when there is none

 private:
  std::string groupName;
  Vec2 positionOffset;
  ValueMap properties;
  ValueVector objects;
};

}  // namespace engine
