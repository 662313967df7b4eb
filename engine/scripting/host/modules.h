// How `require` finds a module in the game's files: a.b is the file a/b.luac or a/b.lua in a folder of package.path.
// The engine's file search decides where such a relative name lies.
#pragma once
#include <string>

struct lua_State;

namespace engine {

int findModule(lua_State* L);                                       // a searcher, as package.loaders lists them
std::string fileOfModule(lua_State* L, const std::string& module);  // empty when there is none

}  // namespace engine
