// LuaObjcBridge.callStaticMethod(class, method, table): how scripts reach the class methods of the native shell
// (kit/classes.h).
#pragma once

struct lua_State;

namespace engine {

void openClassMethodBridge(lua_State* L);

}  // namespace engine
