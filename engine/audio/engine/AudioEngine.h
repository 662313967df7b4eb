// Plays sounds by number: every play2d gives an audio id, with which that one sound is paused, looped, moved in time or
// stopped. Profiles limit how often and how many sounds of a kind play. For one background music and plain effects
// simpleaudio::SimpleAudioEngine is the shorter way.
#pragma once
#include <functional>
#include <string>

namespace engine::experimental {

class AudioProfile {
 public:
  std::string name;
  unsigned maxInstances = 0;  // at once; 0: no limit
  double minDelay = 0;        // seconds between two plays
};

class AudioEngine {
 public:
  static constexpr int INVALID_AUDIO_ID = -1;
  enum AudioState {
    ERROR = -1,    // there is no such sound, or it has ended
    INITIALIZING,  // its file is being read
    PLAYING,
    PAUSED,
  };

  static bool lazyInit();
  static void end();  // all sounds stop; the next play2d starts anew

  static int play2d(const std::string& filePath, bool loop = false, float volume = 1,
                    const AudioProfile* profile = nullptr);
  static void setLoop(int audioId, bool loop);
  static bool isLoop(int audioId);
  static void setVolume(int audioId, float volume);  // 0 to 1
  static float getVolume(int audioId);
  static void pause(int audioId);
  static void pauseAll();
  static void resume(int audioId);
  static void resumeAll();
  static void stop(int audioId);
  static void stopAll();
  static bool setCurrentTime(int audioId, float time);
  static float getCurrentTime(int audioId);
  static float getDuration(int audioId);  // seconds; -1 while it is not known
  static int getState(int audioId);
  static void setFinishCallback(int audioId, std::function<void(int, const std::string&)> callback);

  static int getMaxAudioInstance();
  static bool setMaxAudioInstance(int maxInstances);  // 1 to 32
  static void uncache(const std::string& filePath);
  static void uncacheAll();

  // Profiles live until the engine ends; onProfileEnd then hears of each.
  static AudioProfile* getDefaultProfile();
  static AudioProfile* getProfile(int audioId);
  static AudioProfile* getProfile(const std::string& profileName);
  static inline void (*onProfileEnd)(AudioProfile* profile) = nullptr;

 private:
  friend class AudioEngineImpl;
  static void started(int audioId);
  static void ended(int audioId);  // later comes finished
  static void finished(int audioId, const std::function<void(int, const std::string&)>& callback);
};

}  // namespace engine::experimental
