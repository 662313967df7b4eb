#include "engine/events/EventListener.h"

#include "engine/scene/core/Node.h"

namespace engine {

bool EventListener::init(Type newType, const std::string& id, const std::function<void(Event*)>& callback) {
  type = newType;
  listenerID = id;
  onEvent = callback;
  return true;
}

Node* EventListener::getAssociatedNode() const { return node; }

}  // namespace engine
