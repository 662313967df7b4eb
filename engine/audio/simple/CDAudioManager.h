// Owns the sound engine for effects and two channels for long sounds, decides by its mode whether music may play beside
// other applications, and brings the sound back after interruptions.
#pragma once
#include <functional>
#include <string>

#include "engine/audio/simple/CDLongAudioSource.h"
#include "engine/audio/simple/CDSoundEngine.h"
#include "engine/foundation/base/RefPtr.h"
#include "kit/app.h"
#include "kit/sound.h"

namespace simpleaudio {

class CDAudioManager : public CDAudioInterruptProtocol {
 public:
  enum Mode {
    FxOnly,       // effects over other applications' music
    FxPlusMusic,  // own music; others fall silent
    FxPlusMusicIfNoOtherAudio,
    MediaPlayback,
    PlayAndRecord
  };
  enum ResignBehavior { DoNothing, StopPlay, Stop };  // StopPlay: what played goes on when the application is back

  static CDAudioManager* sharedManager();     // made by the first call
  static void configure(Mode mode);           // for the manager that is not there yet
  static void initAsynchronously(Mode mode);  // opens the device beside the game, then the manager is there
  static int sharedManagerState();            // 0 not there, 1 coming, 2 there
  static void end();

  explicit CDAudioManager(Mode mode);
  ~CDAudioManager() override;

  void setMode(Mode mode);
  bool isOtherAudioPlaying() const { return kit::AudioSession::shared().otherAudioPlaying(); }
  bool isDeviceMuted() const { return kit::AudioSession::shared().route().empty(); }
  bool audioSessionSetActive(bool active) { return kit::AudioSession::shared().setActive(active); }
  bool audioSessionSetCategory(kit::AudioSession::Category category) {
    return kit::AudioSession::shared().setCategory(category);
  }

  CDSoundEngine* soundEngine() const { return effects; }
  CDLongAudioSource* audioSourceForChannel(int channel) const;  // 0 or 1
  CDLongAudioSource* audioSourceLoad(const std::string& filePath, int channel);

  // ---- Music: channel 0 ----
  CDLongAudioSource* backgroundMusic() const { return channels[0]; }
  void preloadBackgroundMusic(const std::string& filePath);
  void playBackgroundMusic(const std::string& filePath, bool loop);
  void stopBackgroundMusic() { channels[0]->stop(); }
  void pauseBackgroundMusic() { channels[0]->pause(); }
  void resumeBackgroundMusic();
  void rewindBackgroundMusic() { channels[0]->rewind(); }
  bool isBackgroundMusicPlaying() const { return channels[0]->isPlaying(); }
  bool willPlayBackgroundMusic() const { return mayPlayMusic; }
  void setBackgroundMusicCompletionListener(std::function<void()> listener);

  bool mute() const override { return muted; }
  void setMute(bool mute) override;
  bool enabled() const override { return switchedOn; }
  void setEnabled(bool enabled) override;

  // ---- While the application is not active ----
  void setResignBehavior(ResignBehavior behavior, bool autoHandle);
  void applicationWillResignActive();
  void applicationDidBecomeActive();

 private:
  engine::RefPtr<CDSoundEngine> effects;
  engine::RefPtr<CDLongAudioSource> channels[2];
  Mode mode;
  ResignBehavior resignBehavior = DoNothing;
  bool mayPlayMusic = true, muted = false, switchedOn = true, resigned = false;
  kit::Signal<kit::Life>::Listening lifeNotices;
};

}  // namespace simpleaudio
