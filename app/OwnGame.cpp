#include "app/OwnGame.h"

// Weak, since a game may link `app` to a library of its own and to its program.
[[gnu::weak]] OwnGame ownGame() { return {ENGINE_GAME_NAME, ENGINE_GAME_FILES, ENGINE_GAME_BUILD}; }
