#include "engine/scene/core/Component.h"

#include "engine/foundation/base/make.h"
#include "engine/scene/core/Node.h"

namespace engine {

Component* Component::create() { return make<Component>(); }
Component::Component() = default;
Component::~Component() = default;

Node* Component::getOwner() const { return owner; }
void Component::setOwner(Node* node) { owner = node; }

}  // namespace engine
