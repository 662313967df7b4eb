// Holds and owns the script engine that is in use. Without one, events and releases simply don't happen.
#pragma once
#include "engine/foundation/base/ScriptEngineProtocol.h"
#include "engine/foundation/base/Singleton.h"

namespace engine {

class ScriptEngineManager : public Singleton<ScriptEngineManager> {
 public:
  ~ScriptEngineManager() { setScriptEngine(nullptr); }

  static ScriptEngineProtocol* getScriptEngine() { return hasInstance() ? getInstance()->engine : nullptr; }
  void setScriptEngine(ScriptEngineProtocol* taken);  // deletes the one before

  // ---- Node events; the codes are NodeAction. Components send events of their own type alike ----
  static int sendNodeEvent(Ref* node, int action, ScriptEventType type = NODE_EVENT);
  // These two answer whether a script handled the event, and send nothing when a script caused it; the second one also
  // forgets that it did.
  static bool sendNodeEventIfNotFromScript(Ref* node, int action);
  static bool sendNodeEventUnlessCalledFromScript(Ref* node, int action, ScriptEventType type = NODE_EVENT);

 private:
  ScriptEngineProtocol* engine = nullptr;
};

}  // namespace engine
