#include "engine/foundation/base/ObjectFactory.h"

#include <utility>

namespace engine {

ObjectFactory::TInfo::TInfo(const std::string& className, std::function<Ref*()> createFunction)
    : className(className), createFunction(std::move(createFunction)) {
  getInstance()->registerType(*this);
}

ObjectFactory* ObjectFactory::getInstance() {
  static ObjectFactory* factory = new ObjectFactory;
  return factory;
}

void ObjectFactory::registerType(const TInfo& type) { registry.try_emplace(type.className, type); }

Ref* ObjectFactory::createObject(const std::string& name) const {
  auto found = registry.find(name);
  if (found == registry.end() || !found->second.createFunction) return nullptr;
  return found->second.createFunction();
}

}  // namespace engine
