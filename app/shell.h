// The class methods of the native shell, which scripts call by name: AppController.getPackageName and its like.
#pragma once

struct LaunchConfig;

void addShellMethods(const LaunchConfig& config);
