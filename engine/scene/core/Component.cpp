#include "engine/scene/core/Component.h"

#include "engine/foundation/base/ScriptEngineManager.h"
#include "engine/foundation/base/make.h"
#include "engine/scene/core/Node.h"

namespace engine {

Component* Component::create() { return make<Component>(); }
Component::Component() = default;
Component::~Component() = default;

// For scripts of another kind, as with nodes. Lua hears nothing of components.
void Component::tellScript(int action) {
  const ScriptEngineProtocol* scripts = ScriptEngineManager::getScriptEngine();
  if (scripts && scripts->getScriptType() == ScriptEngineProtocol::JAVASCRIPT)
    ScriptEngineManager::sendNodeEventUnlessCalledFromScript(this, action, COMPONENT_EVENT);
}

void Component::onEnter() { tellScript(COMPONENT_ENTER); }
void Component::onExit() { tellScript(COMPONENT_EXIT); }
void Component::update(float) { tellScript(COMPONENT_UPDATE); }

Node* Component::getOwner() const { return owner; }
void Component::setOwner(Node* node) { owner = node; }

}  // namespace engine
