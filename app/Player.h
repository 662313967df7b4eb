// Plays a game from its start to its end. Answers the program's exit code: 1 when the entry script could not run,
// and with a number of frames also after any script error and when the capture was not written.
#pragma once
#include "app/LaunchConfig.h"

int play(const LaunchConfig& config);
