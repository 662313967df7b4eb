// Arguments that a function of the engine lets pass although it can do nothing with them. Only bindings tell of them:
// what the engine calls by itself is nobody's mistake.
#pragma once
#include <string>

struct lua_State;

namespace engine::script {

// Nil, or an object that has ended, where a function takes an object. It counts as an error. The log names the function
// as the script does, unless it is given another name.
void tellOfNoObject(lua_State* L, const char* function = nullptr);
void tellOfNoField(lua_State* L, int index, const std::string& names);  // a table without the fields of its type
void tellOfNoFile(const char* kind, const std::string& file);           // unless it is there; a kind such as "sound"

}  // namespace engine::script
