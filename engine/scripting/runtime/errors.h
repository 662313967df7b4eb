// What happens to an error that no script catches: it is logged with the calls that led to it, and handed to the game.
#pragma once

struct lua_State;

namespace engine::script {

int explainError(lua_State* L);  // the message handler of a protected call; the message stays as it is
unsigned errorCount();           // since the program began

}  // namespace engine::script
