#include "engine/scripting/runtime/mistakes.h"

#include <lua.hpp>

#include "engine/foundation/base/log.h"
#include "engine/scripting/runtime/errors.h"
#include "engine/scripting/runtime/holding.h"

namespace engine::script {

namespace {

// The innermost function that a script runs. Between it and the engine may lie functions of Lua, such as pcall.
lua_Debug scriptIn(lua_State* L) {
  lua_Debug call = {};
  for (int level = 0; lua_getstack(L, level, &call); ++level) {
    lua_getinfo(L, "Sl", &call);
    if (call.currentline > 0) return call;
  }
  return {};
}

const char* calledFunction(lua_State* L) {
  lua_Debug function = {};
  if (lua_getstack(L, 0, &function)) lua_getinfo(L, "n", &function);
  return function.name ? function.name : "?";
}

}  // namespace

void tellMistake(const std::string& text) {
  lua_State* L = HoldingArguments::getCaller();
  const lua_Debug script = L ? scriptIn(L) : lua_Debug();
  if (!script.source) return log("%s", text.c_str());
  const std::string line = wholeName(script) + ":" + std::to_string(script.currentline) + ": " + text;
  if (timesTold(line) == 1) log("%s", line.c_str());
}

void tellOfNoObject(lua_State* L, const char* function) {
  const lua_Debug script = scriptIn(L);
  tellError(L, "lua: ERROR: File " + wholeName(script) + ": Line: " + std::to_string(script.currentline) +
                   ", Function: " + (function ? function : calledFunction(L)) + "\nInvalid Native Object");
}

void tellOfNoField(lua_State* L, int index, const std::string& names) {
  lua_pushnil(L);
  if (!lua_next(L, index)) return;  // an empty table is a short form, too
  lua_pop(L, 2);
  tellMistake(calledFunction(L) + (" got a table with none of the fields " + names));
}

}  // namespace engine::script
