#include "engine/content2d/tilemap/TMXObjectGroup.h"

namespace engine {

Value TMXObjectGroup::getProperty(const std::string& name) const {
  auto found = properties.find(name);
  return found == properties.end() ? Value() : found->second;
}

ValueMap TMXObjectGroup::getObject(const std::string& name) const {
  for (const Value& object : objects) {
    if (object.getType() != Value::Type::MAP) continue;  // scripts may set anything
    auto found = object.asValueMap().find("name");
    if (found != object.asValueMap().end() && found->second.asString() == name) return object.asValueMap();
  }
  return {};
}

}  // namespace engine
