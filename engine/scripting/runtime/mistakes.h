// Mistakes of a script that the engine lets pass. Nothing fails and nothing happens, so the log tells of them, with the
// file and the line of the script. Only bindings tell: what the engine calls by itself is nobody's mistake.
#pragma once
#include <string>

struct lua_State;

namespace engine::script {

// "main.lua:12: " and the text, about the call by a script that is under way. Once for each such line: the script may
// repeat it in every frame.
void tellMistake(const std::string& text);

// Nil, or an object that has ended, where a function takes an object. The log names the function as the script does,
// unless it is given another name.
void tellOfNoObject(lua_State* L, const char* function = nullptr);
void tellOfNoField(lua_State* L, int index, const std::string& names);  // a table without the fields of its type

}  // namespace engine::script
