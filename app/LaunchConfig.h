// What the game is started with: its folder, the window, and for tools how many frames to play. The command line comes
// first, then the game's config.json, then the defaults here.
#pragma once
#include <functional>
#include <optional>
#include <string>

#include "engine/foundation/math/Geometry.h"

struct LaunchConfig {
  LaunchConfig();  // what the program plays unasked

  std::string folder;  // absolute; the game's bundle
  std::string name;    // of the window and of the game's folders among the person's data
  engine::Size size{960, 640};
  std::string cipherKey, cipherSign;  // of the game's scripts; empty where they are plain

  // ---- For tools: without a person, frames follow each other without waiting ----
  std::optional<int> frames;        // then the program ends
  std::optional<double> step;       // seconds that each frame lasts; else as long as it took
  std::string capture;              // a file for the last frame's picture
  std::function<void()> frameDone;  // called after each of them

  bool helpGiven = false;  // that was all that the arguments asked for: nothing is played

  // None, after a line on standard error, when the arguments make no sense.
  static std::optional<LaunchConfig> read(int count, char** arguments);

 private:
  bool readArguments(int count, char** arguments);
  bool readFile(const std::string& path);
};
