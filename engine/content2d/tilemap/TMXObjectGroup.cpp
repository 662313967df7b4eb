/*
 * Finds the properties and objects of one object layer by name, searching objects in file order.
 */
#include "engine/content2d/tilemap/TMXObjectGroup.h"

namespace engine {

Value TMXObjectGroup::getProperty(const std::string& name) const { return valueOf(properties, name); }

ValueMap TMXObjectGroup::getObject(const std::string& name) const {
  for (const Value& object : objects) {
    const ValueMap& values = object.mapOrEmpty();  // scripts may set anything
    // An object without a "name" never matches, even an empty search.
    if (values.contains("name") && valueOf(values, "name").asString() == name) return values;
  }
  return {};
}

}  // namespace engine
