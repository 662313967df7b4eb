#include "engine/scene/core/ComponentContainer.h"

#include "engine/foundation/base/RefPtr.h"
#include "engine/scene/core/Component.h"
#include "engine/scene/core/Node.h"

namespace engine {

ComponentContainer::ComponentContainer(Node* owner) : owner(owner) {}

ComponentContainer::~ComponentContainer() = default;

Component* ComponentContainer::get(const std::string& name) const { return components.at(name); }

bool ComponentContainer::add(Component* component) {
  if (!component || components.contains(component->getName())) return false;
  RefPtr<Component> kept(component);
  if (Node* former = component->getOwner(); former && former != owner) former->removeComponent(component);
  component->setOwner(owner);
  components.insert(component->getName(), component);
  component->onEnter();
  return true;
}

bool ComponentContainer::remove(const std::string& name) {
  RefPtr<Component> component = components.at(name);
  if (!component) return false;
  components.erase(name);
  component->onExit();
  component->setOwner(nullptr);
  return true;
}

bool ComponentContainer::remove(Component* component) {
  // By identity: its name may have changed since.
  for (auto& [name, candidate] : components)
    if (candidate == component) return remove(std::string(name));
  return !components.empty();
}

void ComponentContainer::removeAll() {
  if (components.empty()) return;
  while (!components.empty()) remove(std::string(components.begin()->first));
  owner->unscheduleUpdate();
}

void ComponentContainer::visit(float delta) {
  RefPtr<Node> kept(owner);
  // Components may come and go while they update: a copy, which only exists where there are components.
  const Map<std::string, Component*> copy = components;
  for (auto& [name, component] : copy)
    if (component->getOwner() == owner) component->update(delta);
}

}  // namespace engine
