// A sound that a node of the editor carries: it knows one file and whether it loops, and plays them through the
// SimpleAudioEngine, whose other operations it passes on. All components share that engine: when one is taken from its
// node, all music and effects of the game stop.
#pragma once
#include <string>

#include "engine/scene/core/Component.h"

namespace studio {

class ComAudio : public engine::Component {
 public:
  static ComAudio* create();
  static engine::Ref* createInstance() { return create(); }
  ComAudio() { name = "CCComAudio"; }
  void onExit() override;
  bool serialize(void* serData) override;  // music starts at once

  // ---- Its own file: what plays when no other is named. Preloading a file makes it that one, without a loop ----
  void setFile(const char* file) { filePath = file; }
  const char* getFile() const { return filePath.c_str(); }
  void setLoop(bool value) { loop = value; }
  bool isLoop() const { return loop; }

  // ---- Music ----
  void preloadBackgroundMusic(const char* file);
  void playBackgroundMusic() { playBackgroundMusic(getFile(), loop); }  // its own file
  void playBackgroundMusic(const char* file, bool loops = false);
  void stopBackgroundMusic(bool releaseData = false);
  void pauseBackgroundMusic();
  void resumeBackgroundMusic();
  void rewindBackgroundMusic();
  bool willPlayBackgroundMusic();
  bool isBackgroundMusicPlaying();
  void setBackgroundMusicVolume(float volume);
  float getBackgroundMusicVolume();

  // ---- Effects ----
  void preloadEffect(const char* file);
  void unloadEffect(const char* file);
  unsigned playEffect() { return playEffect(getFile(), loop); }  // its own file
  unsigned playEffect(const char* file, bool loops = false);
  void pauseEffect(unsigned effect);
  void resumeEffect(unsigned effect);
  void stopEffect(unsigned effect);
  void pauseAllEffects();
  void resumeAllEffects();
  void stopAllEffects();
  void setEffectsVolume(float volume);
  float getEffectsVolume();

  void end();  // ends the SimpleAudioEngine, and with it all sound

 private:
  std::string filePath;
  bool loop = false;
};

}  // namespace studio
