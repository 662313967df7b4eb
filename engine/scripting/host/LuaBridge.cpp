#include "engine/scripting/host/LuaBridge.h"

#include <lua.hpp>

namespace engine::LuaBridge {

namespace {

int lastId = 0;

void pushRegistryTable(lua_State* L, const char* key) {
  lua_getfield(L, LUA_REGISTRYINDEX, key);
  if (lua_istable(L, -1)) return;
  lua_pop(L, 1);
  lua_newtable(L);
  lua_pushvalue(L, -1);
  lua_setfield(L, LUA_REGISTRYINDEX, key);
}

}  // namespace

int retainFunctionId(lua_State* L, int index, int* retainCount) {
  luaL_checkstack(L, 8, "no room for a function's number");
  lua_pushvalue(L, index);
  const int function = lua_gettop(L), ids = function + 1, counts = function + 2;
  pushRegistryTable(L, "lua_bridge_function_id");
  pushRegistryTable(L, "lua_bridge_function_id_retain");

  lua_pushvalue(L, function);
  lua_rawget(L, ids);
  int id = int(lua_tointeger(L, -1));
  if (!id) {
    id = ++lastId;
    lua_pushvalue(L, function);
    lua_pushinteger(L, id);
    lua_rawset(L, ids);
  }
  lua_rawgeti(L, counts, id);
  const int count = int(lua_tointeger(L, -1)) + 1;
  lua_pushinteger(L, count);
  lua_rawseti(L, counts, id);

  lua_settop(L, function - 1);
  if (retainCount) *retainCount = count;
  return id;
}

}  // namespace engine::LuaBridge
