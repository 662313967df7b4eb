// A script engine that knows no scripts: tests of what the engine tells scripts override what they listen to.
#pragma once
#include "engine/foundation/base/ScriptEngineProtocol.h"

namespace support {

struct SilentScripts : engine::ScriptEngineProtocol {
  ScriptType getScriptType() const override { return LUA; }
  void removeScriptObject(engine::Ref*) override {}
  void forgetObject(void*) override {}
  void removeScriptHandler(int) override {}
  int copyScriptHandler(int) override { return 0; }
  int executeString(const std::string&) override { return 0; }
  int executeScriptFile(const std::string&) override { return 0; }
  int executeGlobalFunction(const std::string&) override { return 0; }
  void addSearchPath(const std::string&) override {}
  void addLuaLoader(int (*)(lua_State*)) override {}
  int reloadModule(const std::string&) override { return 0; }
  int sendEvent(const engine::ScriptEvent&) override { return 0; }
  int executeEvent(int, const std::string&, engine::Ref*, const std::string&) override { return 0; }
  bool handleAssert(const std::string&) override { return false; }
  bool parseConfig(int, const std::string&) override { return false; }
};

}  // namespace support
