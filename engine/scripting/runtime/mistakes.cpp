/*
 * Words the complaints about arguments that do nothing and passes them to tellError() or
 * tellMistake(), without raising a Lua error.
 */
#include "engine/scripting/runtime/mistakes.h"

#include <lua.hpp>

#include "engine/foundation/base/tellMistake.h"
#include "engine/platform/files/FileUtils.h"
#include "engine/scripting/runtime/errors.h"

namespace engine::script {

namespace {

const char* calledFunction(lua_State* L) {
  lua_Debug function = {};
  // Level 0 is the running function. Lua knows its name only from the way it was called, so there
  // may be none.
  if (lua_getstack(L, 0, &function)) lua_getinfo(L, "n", &function);
  return function.name ? function.name : "?";
}

}  // namespace

void tellOfNoObject(lua_State* L, const char* function) {
  const lua_Debug script = callingScript(L);
  tellError(L, "lua: ERROR: File " + wholeName(script) + ": Line: " + std::to_string(script.currentline) +
                   ", Function: " + (function ? function : calledFunction(L)) + "\nInvalid Native Object");
}

void tellOfNoField(lua_State* L, int index, const std::string& names) {
  // The index must count from the bottom of the stack: this nil, the start key of lua_next(),
  // would shift a negative one.
  lua_pushnil(L);
  if (!lua_next(L, index)) return;  // an empty table is a short form, too
  lua_pop(L, 2);
  tellMistake(calledFunction(L) + (" got a table with none of the fields " + names));
}

void tellOfNoFile(const char* kind, const std::string& file) {
  if (!FileUtils::getInstance()->isFileExist(file)) tellMistake(std::string("there is no ") + kind + " file " + file);
}

}  // namespace engine::script
