// The game's application object: it opens the view, starts the script engine with the engine's and the shell's
// functions, and runs the game's entry script, `main`.
#pragma once
#include "app/LaunchConfig.h"
#include "engine/platform/Application.h"

class AppDelegate : public engine::Application {
 public:
  explicit AppDelegate(LaunchConfig config);

  void initGLContextAttrs() override;
  bool applicationDidFinishLaunching() override;  // false when the game cannot start
  void applicationDidEnterBackground() override;
  void applicationWillEnterForeground() override;

  bool hasStarted() const { return started; }

 private:
  void startScripts();

  const LaunchConfig config;
  bool started = false;  // the entry script ran without an error
};
