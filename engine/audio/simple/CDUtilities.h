// Where the classes of this folder look for a file: in the game's own folder. Search paths are SimpleAudioEngine's.
#pragma once
#include <filesystem>
#include <string>

#include "engine/foundation/base/tellMistake.h"
#include "kit/files.h"

namespace simpleaudio::CDUtilities {

inline std::string fullPathFromRelativePath(const std::string& path) {  // unchanged when it is absolute or not found
  const std::string bundled = path.starts_with('/') ? "" : kit::bundlePath(path);
  return bundled.empty() ? path : bundled;
}

inline void tellOfNoSound(const std::string& path) {  // for a file that could not be opened
  const bool isThere = std::filesystem::exists(fullPathFromRelativePath(path));
  engine::tellMistake((isThere ? "this sound file can't be played: " : "there is no sound file ") + path);
}

}  // namespace simpleaudio::CDUtilities
