/*
 * Sets up a sound from a scene record and hands music and effect calls to the shared
 * SimpleAudioEngine. serialize() checks the record, resolves the path and preloads the file; music
 * is then given its loop flag and started, while an effect waits for playEffect(). Both kinds of
 * preloading overwrite the same remembered file and clear the loop flag, so a loop has to be set
 * after them.
 */
#include "engine/editor/studio/scenes/ComAudio.h"

#include "engine/audio/simple/SimpleAudioEngine.h"
#include "engine/editor/studio/scenes/SerData.h"
#include "engine/foundation/base/ObjectFactory.h"
#include "engine/foundation/base/make.h"
#include "engine/platform/files/FileUtils.h"

namespace studio {

using simpleaudio::SimpleAudioEngine;

namespace {

const engine::ObjectFactory::TInfo type("ComAudio", ComAudio::createInstance);

SimpleAudioEngine* sound() { return SimpleAudioEngine::getInstance(); }

}  // namespace

ComAudio* ComAudio::create() { return engine::make<ComAudio>(); }

// Music is stopped with its data released, so it has to be loaded again before the next play.
// Effects are stopped but not unloaded.
void ComAudio::onExit() {
  stopBackgroundMusic(true);
  stopAllEffects();
}

// Refuses null data, a record without a class name or path, and a resource type other than 0. The
// name is set before the class is checked, so it may change although the result is false.
bool ComAudio::serialize(void* serData) {
  if (!serData) return false;
  const SerData& data = *static_cast<const SerData*>(serData);
  const SerData::FileData file = data.fileData(4);
  if (!data.className() || !file.path || file.resourceType != 0) return false;
  setName(data.name());

  const std::string_view kind = data.className();
  const bool isMusic = kind == "CCBackgroundAudio";
  // Without a sound, a binary file keeps the component and JSON does not.
  if (!*file.path || (!isMusic && kind != "CCComAudio")) return data.record.isBinary();
  const std::string path = engine::FileUtils::getInstance()->fullPathForFilename(file.path);
  if (isMusic) {
    preloadBackgroundMusic(path.c_str());
    // Must stand between the two calls: preloading has just cleared the flag, and
    // playBackgroundMusic() without arguments reads it.
    setLoop(data.record.member("loop", 5).asInt() != 0);
    playBackgroundMusic();
  } else {
    preloadEffect(path.c_str());
  }
  return true;
}

// ---- Music ----

void ComAudio::preloadBackgroundMusic(const char* file) {
  // The file must not be null, as setFile() assigns it to a string. That copies the text, so the
  // caller's buffer may end after the call.
  sound()->preloadBackgroundMusic(file);
  setFile(file);
  setLoop(false);
}

// Playing a named file leaves the component's own file and loop flag as they are.
void ComAudio::playBackgroundMusic(const char* file, bool loops) { sound()->playBackgroundMusic(file, loops); }
void ComAudio::stopBackgroundMusic(bool releaseData) { sound()->stopBackgroundMusic(releaseData); }
void ComAudio::pauseBackgroundMusic() { sound()->pauseBackgroundMusic(); }
void ComAudio::resumeBackgroundMusic() { sound()->resumeBackgroundMusic(); }
void ComAudio::rewindBackgroundMusic() { sound()->rewindBackgroundMusic(); }
bool ComAudio::willPlayBackgroundMusic() { return sound()->willPlayBackgroundMusic(); }
bool ComAudio::isBackgroundMusicPlaying() { return sound()->isBackgroundMusicPlaying(); }
void ComAudio::setBackgroundMusicVolume(float volume) { sound()->setBackgroundMusicVolume(volume); }
float ComAudio::getBackgroundMusicVolume() { return sound()->getBackgroundMusicVolume(); }

// ---- Effects ----

void ComAudio::preloadEffect(const char* file) {
  sound()->preloadEffect(file);
  setFile(file);
  setLoop(false);
}

void ComAudio::unloadEffect(const char* file) { sound()->unloadEffect(file); }
// The number returned is what pauseEffect(), resumeEffect() and stopEffect() take.
unsigned ComAudio::playEffect(const char* file, bool loops) { return sound()->playEffect(file, loops); }
void ComAudio::pauseEffect(unsigned effect) { sound()->pauseEffect(effect); }
void ComAudio::resumeEffect(unsigned effect) { sound()->resumeEffect(effect); }
void ComAudio::stopEffect(unsigned effect) { sound()->stopEffect(effect); }
void ComAudio::pauseAllEffects() { sound()->pauseAllEffects(); }
void ComAudio::resumeAllEffects() { sound()->resumeAllEffects(); }
void ComAudio::stopAllEffects() { sound()->stopAllEffects(); }
void ComAudio::setEffectsVolume(float volume) { sound()->setEffectsVolume(volume); }
float ComAudio::getEffectsVolume() { return sound()->getEffectsVolume(); }

// Called on the class, so no engine is fetched through getInstance() just to be ended.
void ComAudio::end() { SimpleAudioEngine::end(); }

}  // namespace studio
