// Which buffer of a sound engine holds which file.
#pragma once
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/audio/simple/CDSoundEngine.h"
#include "engine/foundation/base/RefPtr.h"

namespace simpleaudio {

constexpr int kCDBufferNone = -1;

class CDBufferManager {
 public:
  explicit CDBufferManager(CDSoundEngine* engine) : engine(engine) {}

  int bufferForFile(const std::string& filePath, bool create);  // loads it when asked to; kCDBufferNone: it can't be
  void releaseBufferForFile(const std::string& filePath);

 private:
  engine::RefPtr<CDSoundEngine> engine;
  std::unordered_map<std::string, int> loadedBuffers;
  std::vector<int> freedBuffers;
  int nextBufferId = 0;
};

}  // namespace simpleaudio
