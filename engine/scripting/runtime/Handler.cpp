#include "engine/scripting/runtime/Handler.h"

#include "engine/foundation/base/numbers.h"
#include "engine/foundation/base/tellMistake.h"
#include "engine/scripting/runtime/errors.h"

namespace engine::script {

namespace {

int reporter = 0;        // registry reference, so that no call has to make one
int memoryReporter = 0;  // registry reference: when there is no memory to make one
int functions = 0;       // registry reference: id -> function
int lastId = 0;
int depth = 0;  // of calls into scripts that have not returned

}  // namespace

void openHandlers(lua_State* L) {
  forgetTold();
  lua_pushcfunction(L, reportError);
  reporter = luaL_ref(L, LUA_REGISTRYINDEX);
  lua_pushcfunction(L, reportFullMemory);
  memoryReporter = luaL_ref(L, LUA_REGISTRYINDEX);
  lua_newtable(L);
  functions = luaL_ref(L, LUA_REGISTRYINDEX);
}

// ---- Numbered functions ----

int keepFunction(lua_State* L, int index) {
  if (!lua_isfunction(L, index)) return 0;
  lua_pushvalue(L, index);
  lua_rawgeti(L, LUA_REGISTRYINDEX, functions);
  lua_insert(L, -2);
  lua_rawseti(L, -2, ++lastId);
  lua_pop(L, 1);
  return lastId;
}
bool pushFunction(lua_State* L, int id) {
  lua_rawgeti(L, LUA_REGISTRYINDEX, functions);
  lua_rawgeti(L, -1, id);
  lua_remove(L, -2);
  if (lua_isfunction(L, -1)) return true;
  lua_pop(L, 1);
  return false;
}
void dropFunction(int id) {
  HoldingArguments::tookFunctionAway = true;
  lua_State* L = state();
  if (!L || !lua_checkstack(L, 4)) return;
  lua_rawgeti(L, LUA_REGISTRYINDEX, functions);
  lua_pushnil(L);
  lua_rawseti(L, -2, id);
  lua_pop(L, 1);
}

// ---- Calls ----

bool tryFunction(lua_State* L, int arguments, int results) {
  const int function = lua_gettop(L) - arguments;
  lua_rawgeti(L, LUA_REGISTRYINDEX, reporter);
  lua_insert(L, function);
  ++depth;
  const int failure = lua_pcall(L, arguments, results, function);
  --depth;
  lua_remove(L, function);
  if (!failure) return true;
  // Back to the old height, not to an empty stack: below may lie the coroutine that is running.
  lua_settop(L, function - 1);
  if (failure == LUA_ERRMEM) {  // Lua calls no message handler then
    lua_rawgeti(L, LUA_REGISTRYINDEX, memoryReporter);
    if (lua_pcall(L, 0, 0, 0)) lua_pop(L, 1);
  }
  return false;
}
int callFunction(lua_State* L, int arguments) {
  if (!tryFunction(L, arguments, 1)) return 0;
  const int answer = toAnswer(L, -1);
  lua_pop(L, 1);
  return answer;
}
int toAnswer(lua_State* L, int index) {
  return lua_isboolean(L, index) ? lua_toboolean(L, index) : toInt(lua_tonumber(L, index));
}
bool insideCall() { return depth > 0; }
void pushGlobal(lua_State* L, const char* name) {
  lua_pushstring(L, name);
  lua_rawget(L, LUA_GLOBALSINDEX);
}

// ---- Handler ----

Handler::Handler(int id) {
  if (id)
    this->id = {new int(id), [](const int* held) {
                  dropFunction(*held);
                  delete held;
                }};
}
int Handler::newId() const {
  lua_State* L = state();
  if (!L || !lua_checkstack(L, 4) || !push(L)) return 0;
  const int copy = keepFunction(L, -1);
  lua_pop(L, 1);
  return copy;
}

}  // namespace engine::script
