// The sound work behind AudioEngine: 32 OpenAL sources, a cache for each file and a player for each audio id. All of it
// belongs to the main thread; loader threads only decode files and post what they read.
#pragma once
#include <AL/al.h>
#include <AL/alc.h>

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/audio/AudioLoaderPool.h"
#include "engine/audio/engine/AudioCache.h"
#include "engine/audio/engine/AudioPlayer.h"
#include "engine/foundation/base/Ref.h"
#include "engine/foundation/base/RefPtr.h"

namespace engine {
class Scheduler;
}

namespace engine::experimental {

class AudioEngineImpl : public Ref {
 public:
  static constexpr int sourceCount = 32;
  AudioEngineImpl();
  ~AudioEngineImpl() override;

  bool init();
  int play2d(const std::string& filePath, bool loop, float volume);  // the audio id, or -1
  bool isReady(int audioId) const;                                   // plays, and waits for no file any more

  void setVolume(int audioId, float volume);
  void setLoop(int audioId, bool loop);
  bool pause(int audioId);
  bool resume(int audioId);
  bool stop(int audioId);
  void stopAll();
  float getDuration(int audioId) const;  // -1 while the file is being decoded
  float getCurrentTime(int audioId) const;
  bool setCurrentTime(int audioId, float time);
  void setFinishCallback(int audioId, std::function<void(int, const std::string&)> callback);

  void uncache(const std::string& filePath);
  void uncacheAll();

  void freeEnded();            // makes room for other sounds
  void update(float elapsed);  // the same, and calls the callbacks of what has ended; scheduled while there is any

 private:
  AudioPlayer* playerOf(int audioId) const;
  std::shared_ptr<AudioCache> cacheOf(const std::string& filePath);
  void decoded(const std::string& filePath, const std::shared_ptr<AudioCache>& cache, AudioCache::Sound sound);
  void start(int audioId, const std::shared_ptr<AudioCache>& cache);

  ALCcontext* context = nullptr;
  std::vector<ALuint> sources, freeSources;
  std::unordered_map<std::string, std::shared_ptr<AudioCache>> caches;  // by path as given to play2d
  std::map<int, std::unique_ptr<AudioPlayer>> players;
  std::map<int, std::function<void(int, const std::string&)>> ended;  // callbacks that wait for the next update
  RefPtr<Scheduler> scheduler;
  bool updating = false;  // scheduled
  AudioLoaderPool loaders;
};

}  // namespace engine::experimental
