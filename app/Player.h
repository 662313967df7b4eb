// Plays a game from its start to its end. Answers the program's exit code: 1 when the entry script could not run.
#pragma once
#include "app/LaunchConfig.h"

int play(const LaunchConfig& config);
