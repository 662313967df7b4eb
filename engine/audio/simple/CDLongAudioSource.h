// One channel for long sounds: it plays one file at a time, streamed. Channel 0 of CDAudioManager is the music.
#pragma once
#include <functional>
#include <memory>
#include <string>

#include "engine/audio/simple/CDAudioInterruptProtocol.h"

namespace kit {
class MusicPlayer;
}

namespace simpleaudio {

class CDLongAudioSource : public CDAudioInterruptProtocol {
 public:
  CDLongAudioSource();
  ~CDLongAudioSource() override;

  void load(const std::string& filePath);  // a file that is there already starts again from its beginning
  void play();
  void stop();
  void pause();
  void rewind();  // and plays
  void resume();  // not after stop
  bool isPlaying() const;
  bool paused() const { return isPaused; }

  float volume() const { return gain; }
  void setVolume(float volume);
  int numberOfLoops() const { return loops; }
  void setNumberOfLoops(int loops);  // -1: for ever; 0: plays once
  const std::string& audioSourceFilePath() const { return filePath; }
  kit::MusicPlayer* audioSourcePlayer() const { return player.get(); }
  bool backgroundMusic() const { return isMusic; }  // tells the manager's channel of music from other sources
  void setBackgroundMusic(bool music) { isMusic = music; }

  bool mute() const override { return muted; }
  void setMute(bool mute) override;
  bool enabled() const override { return switchedOn; }
  void setEnabled(bool enabled) override;

  // ---- While the application is not active ----
  void suspend(bool remember);
  void continueAfterSuspension();

  std::function<void(CDLongAudioSource&)> didFinishPlaying, fileDidChange;

 private:
  std::unique_ptr<kit::MusicPlayer> player;  // null until a file that can be played is loaded
  std::string filePath;
  int loops = 0;
  float gain = 1;
  bool muted = false, switchedOn = true, isPaused = false, stopped = false, isMusic = false;
  bool suspended = false;  // played when the application was left
};

}  // namespace simpleaudio
