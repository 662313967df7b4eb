// The sound interface that games use most: one background music and any number of short effects, by file name. For
// sounds that are followed and steered one by one see engine::experimental::AudioEngine.
#pragma once
#include <string>

namespace simpleaudio {

class CDSoundSource;

class SimpleAudioEngine {
 public:
  static SimpleAudioEngine* getInstance();
  static void end();  // silence; all files are forgotten
  virtual ~SimpleAudioEngine() = default;

  // ---- Music ----
  virtual void preloadBackgroundMusic(const char* filePath);
  virtual void playBackgroundMusic(const char* filePath, bool loop = false);
  virtual void stopBackgroundMusic(bool releaseData = false);  // the flag changes nothing
  virtual void pauseBackgroundMusic();
  virtual void resumeBackgroundMusic();
  virtual void rewindBackgroundMusic();
  virtual bool willPlayBackgroundMusic();  // false while another application's music has the speaker
  virtual bool isBackgroundMusicPlaying();
  virtual float getBackgroundMusicVolume();
  virtual void setBackgroundMusicVolume(float volume);  // 0 to 1

  // ---- Effects: numbers of those that play; kCDSoundMuted or kCDNoSource when nothing does ----
  virtual float getEffectsVolume();
  virtual void setEffectsVolume(float volume);  // 0 to 1
  virtual unsigned playEffect(const char* filePath, bool loop = false, float pitch = 1, float pan = 0, float gain = 1);
  virtual void pauseEffect(unsigned effect);
  virtual void pauseAllEffects();
  virtual void resumeEffect(unsigned effect);
  virtual void resumeAllEffects();
  virtual void stopEffect(unsigned effect);
  virtual void stopAllEffects();
  virtual void preloadEffect(const char* filePath);
  virtual void unloadEffect(const char* filePath);
  CDSoundSource* soundSourceForFile(const std::string& filePath);  // keeps its source for itself; may be null

  // ---- All of it ----
  bool mute();
  void setMute(bool mute);
  bool enabled();
  void setEnabled(bool enabled);
};

}  // namespace simpleaudio
