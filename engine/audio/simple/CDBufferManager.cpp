#include "engine/audio/simple/CDBufferManager.h"

namespace simpleaudio {

int CDBufferManager::bufferForFile(const std::string& filePath, bool create) {
  auto found = loadedBuffers.find(filePath);
  if (found != loadedBuffers.end()) return found->second;
  if (!create) return kCDBufferNone;
  if (freedBuffers.empty()) freedBuffers.push_back(nextBufferId++);
  const int buffer = freedBuffers.back();
  if (!engine->loadBuffer(buffer, filePath)) return kCDBufferNone;
  freedBuffers.pop_back();
  return loadedBuffers[filePath] = buffer;
}

void CDBufferManager::releaseBufferForFile(const std::string& filePath) {
  auto found = loadedBuffers.find(filePath);
  if (found == loadedBuffers.end()) return;
  engine->unloadBuffer(found->second);
  freedBuffers.push_back(found->second);
  loadedBuffers.erase(found);
}

}  // namespace simpleaudio
