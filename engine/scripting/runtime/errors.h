// What happens to an error that no script catches: it is logged with the calls that led to it, and handed to the game.
#pragma once

#include <string>

struct lua_Debug;
struct lua_State;

namespace engine::script {

int reportError(lua_State* L);       // the message handler of a protected call; the message stays as it is
int reportFullMemory(lua_State* L);  // the same after a call that has used up the memory; frees what it has left behind
// Logs the message with the calls from this level on; for reportError, and for what does not end the script's function.
void tellError(lua_State* L, const std::string& message, int level = 0);
unsigned errorCount();                         // since the program began
lua_Debug callingScript(lua_State* L);         // the innermost function of a script, with "S" and "l" of lua_getinfo
std::string wholeName(const lua_Debug& call);  // of the file that the function stands in; needs "S"
std::string placeOf(const lua_Debug& call);    // "main.lua:12:", or "?:" for a script without line numbers; needs "Sl"

// Lua runs the finalizer of a proxy in the middle of whatever needs memory, also where no call would catch its error,
// which then ends the program. After this such an error is logged like any other.
void catchErrorsOfFinalizers(lua_State* L);

}  // namespace engine::script
