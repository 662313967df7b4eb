/*
 * Puts LuaSocket's two native openers and a loader for each embedded Lua source into
 * package.preload, where require finds them.
 */
#include "engine/scripting/host/socketModules.h"

#include <lua.hpp>
#include <string_view>

extern "C" {
int luaopen_socket_core(lua_State* L);
int luaopen_mime_core(lua_State* L);
}

namespace engine {

namespace {

struct Module {
  const char* name;
  std::string_view source;
};
constexpr Module modules[] = {
#include <socketSources.inc>  // CMakeLists.txt writes it from the installed files
};

int loadModule(lua_State* L) {
  const Module& module = modules[lua_tointeger(L, lua_upvalueindex(1))];
  // The "=" makes Lua show the name as it is in messages.
  const char* chunkName = lua_pushfstring(L, "=%s", module.name);
  if (luaL_loadbuffer(L, module.source.data(), module.source.size(), chunkName) != 0) return lua_error(L);
  // The chunk gets its module's name as its argument, as a loader does from require.
  lua_pushstring(L, module.name);
  lua_call(L, 1, 1);
  return 1;
}

}  // namespace

void preloadSocketModules(lua_State* L) {
  luaL_findtable(L, LUA_GLOBALSINDEX, "package.preload", 0);
  constexpr luaL_Reg native[] = {{"socket.core", luaopen_socket_core}, {"mime.core", luaopen_mime_core}, {}};
  luaL_register(L, nullptr, native);
  for (const Module& module : modules) {
    // The distance from the array's start, counted from 0, is the index that loadModule() reads
    // back.
    lua_pushinteger(L, &module - modules);
    lua_pushcclosure(L, loadModule, 1);
    lua_setfield(L, -2, module.name);
  }
  lua_pop(L, 1);
}

}  // namespace engine
