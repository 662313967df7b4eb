// What the engine asks of a script language. Engine code reports events, ended objects and released handlers here and
// knows nothing else of scripts; ScriptEngineManager holds the engine that is in use.
#pragma once
#include <string>

#include "engine/foundation/base/ScriptEvent.h"

struct lua_State;

namespace engine {

class ScriptEngineProtocol {
 public:
  enum ScriptType { NONE = 0, LUA = 1, JAVASCRIPT = 2 };

  virtual ~ScriptEngineProtocol() = default;
  virtual ScriptType getScriptType() const = 0;

  // ---- Objects and handlers ----
  virtual void removeScriptObject(Ref* object) = 0;  // the object is ending: perhaps only its Ref part is left
  virtual void forgetObject(void* object) = 0;       // the same for an object that is not counted, such as FileUtils
  virtual void removeScriptHandler(int handler) = 0;
  virtual int copyScriptHandler(int handler) = 0;  // a new id of the same function

  // ---- Running code ----
  virtual int executeString(const std::string& code) = 0;
  virtual int executeScriptFile(const std::string& file) = 0;
  virtual int executeGlobalFunction(const std::string& name) = 0;
  virtual void addSearchPath(const std::string& path) = 0;
  virtual void addLuaLoader(int (*loader)(lua_State*)) = 0;
  virtual int reloadModule(const std::string& name) = 0;

  // ---- Events: the handler's result, 0 when there is none ----
  virtual int sendEvent(const ScriptEvent& event) = 0;
  virtual int executeEvent(int handler, const std::string& eventName, Ref* source = nullptr,
                           const std::string& sourceClassName = "") = 0;
  virtual bool handleAssert(const std::string& message) = 0;
  virtual bool parseConfig(int configType, const std::string& text) = 0;

  // ---- Whether the engine's current call came from a script; Lua never tells ----
  virtual void setCalledFromScript(bool) {}
  virtual bool isCalledFromScript() const { return false; }

  // Where the script stands that called the engine, as "main.lua:12: "; empty when the engine acts by itself.
  virtual std::string getCallingLine() const { return {}; }
};

}  // namespace engine
