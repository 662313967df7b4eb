#include "engine/foundation/base/ScriptEngineManager.h"

#include <utility>

namespace engine {

void ScriptEngineManager::setScriptEngine(ScriptEngineProtocol* taken) {
  if (taken == engine) return;
  // No engine is set while the old one ends: the objects it lets go must not call it any more.
  delete std::exchange(engine, nullptr);
  engine = taken;
}

int ScriptEngineManager::sendNodeEvent(Ref* node, int action, ScriptEventType type) {
  ScriptEngineProtocol* scripts = getScriptEngine();
  if (!scripts) return 0;
  ScriptObjectEventData data{node, &action};
  return scripts->sendEvent({type, &data});
}

bool ScriptEngineManager::sendNodeEventIfNotFromScript(Ref* node, int action) {
  ScriptEngineProtocol* scripts = getScriptEngine();
  return scripts && !scripts->isCalledFromScript() && sendNodeEvent(node, action) != 0;
}

bool ScriptEngineManager::sendNodeEventUnlessCalledFromScript(Ref* node, int action, ScriptEventType type) {
  ScriptEngineProtocol* scripts = getScriptEngine();
  if (scripts && scripts->isCalledFromScript()) {
    scripts->setCalledFromScript(false);
    return false;
  }
  return sendNodeEvent(node, action, type) != 0;
}

}  // namespace engine
