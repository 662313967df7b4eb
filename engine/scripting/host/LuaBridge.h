// Numbers that stand for script functions where native code can hold nothing else. A function keeps its number, and is
// never collected once it has one. To call a function later, use script::Handler.
#pragma once

struct lua_State;

namespace engine::LuaBridge {

// From 1. Also counts how often the function has been retained. Leaves the stack as it is.
int retainFunctionId(lua_State* L, int index, int* retainCount = nullptr);

}  // namespace engine::LuaBridge
