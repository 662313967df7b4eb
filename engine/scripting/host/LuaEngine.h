// The script engine of Lua games: it turns what the engine reports (events, ended objects, released handlers) into
// calls of script functions. The application makes it once, before its first script runs:
//   ScriptEngineManager::getInstance()->setScriptEngine(LuaEngine::create());
#pragma once
#include <string>
#include <vector>

#include "engine/foundation/base/RefPtr.h"
#include "engine/foundation/base/ScriptEngineProtocol.h"
#include "engine/scripting/host/LuaStack.h"

namespace engine {

class Node;

// Functions of scripts by the names of what they observe.
struct ObserverRegistry {
  struct Observer {
    std::string name;
    int handler;
  };
  std::vector<Observer> observers;
  int findHandlerByName(const std::string& name) const;  // the first; 0 when there is none
};

class LuaEngine : public ScriptEngineProtocol {
 public:
  static LuaEngine* create();       // ends the one before
  static LuaEngine* getInstance();  // null before create() and after the end
  ~LuaEngine() override;
  ScriptType getScriptType() const override { return LUA; }
  LuaStack* getStack() const { return stack; }

  // ---- Objects and handlers ----
  void removeScriptObject(Ref* object) override;
  void forgetObject(void* object) override;
  void removeScriptHandler(int handler) override;
  int copyScriptHandler(int handler) override;  // -1 when the function is gone

  // ---- Running code ----
  int executeString(const std::string& code) override { return stack->executeString(code); }
  int executeScriptFile(const std::string& file) override { return stack->executeScriptFile(file); }
  int executeGlobalFunction(const std::string& name) override { return stack->executeGlobalFunction(name); }
  void addSearchPath(const std::string& path) override { stack->addSearchPath(path); }
  void addLuaLoader(lua_CFunction loader) override { stack->addLoader(loader); }
  int reloadModule(const std::string& name) override { return stack->reloadModule(name); }

  // ---- Events ----
  int sendEvent(const ScriptEvent& event) override;
  int executeEvent(int handler, const std::string& eventName, Ref* source, const std::string& sourceClassName) override;
  int executeObserverEvent(const ObserverRegistry& registry, const std::string& name);
  int executeScheduleHandler(int handler, float elapsed, Node* node = nullptr);  // the node is not passed on
  bool handleAssert(const std::string& message) override;  // within a script's call it becomes a script error
  bool parseConfig(int configType, const std::string& text) override;
  std::string getCallingLine() const override;

 private:
  LuaEngine() = default;
  RefPtr<LuaStack> stack;
};

}  // namespace engine
