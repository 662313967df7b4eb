// LuaSocket, built into the program: "socket", "socket.http", "mime", "ltn12" and their kin wait in package.preload.
// Each is opened or compiled only when a script requires it.
#pragma once

struct lua_State;

namespace engine {

void preloadSocketModules(lua_State* L);

}  // namespace engine
