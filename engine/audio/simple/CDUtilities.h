// Where the classes of this folder look for a file: in the game's own folder. Search paths are SimpleAudioEngine's.
#pragma once
#include <string>

#include "kit/files.h"

namespace simpleaudio::CDUtilities {

inline std::string fullPathFromRelativePath(const std::string& path) {  // unchanged when it is absolute or not found
  const std::string bundled = path.starts_with('/') ? "" : kit::bundlePath(path);
  return bundled.empty() ? path : bundled;
}

}  // namespace simpleaudio::CDUtilities
