/*
 * Forwards sound calls to the objects that do the work: music, mute and enabled go to the shared
 * CDAudioManager, effects to its sound engine. File names become full paths on the way, volumes
 * are cut to the range 0 to 1, and effects are first looked up as buffer numbers. The singleton
 * and the buffer manager are globals made at first use; end drops both, and a later call makes
 * them anew.
 */
#include "engine/audio/simple/SimpleAudioEngine.h"

#include <algorithm>
#include <memory>
#include <optional>

#include "engine/audio/simple/CDAudioManager.h"
#include "engine/audio/simple/CDBufferManager.h"
#include "engine/director/Director.h"
#include "engine/foundation/base/ScriptEngineManager.h"
#include "engine/platform/files/FileUtils.h"

namespace simpleaudio {

namespace {

std::unique_ptr<SimpleAudioEngine> instance;
std::optional<CDBufferManager> bufferManager;

CDAudioManager& manager() { return *CDAudioManager::sharedManager(); }
CDSoundEngine& effects() { return *manager().soundEngine(); }
// The sound engine's address is handed over once, at creation, so this object must be reset
// whenever that engine goes, as end does.
CDBufferManager& buffers() {
  if (!bufferManager) bufferManager.emplace(&effects());
  return *bufferManager;
}
std::string fullPath(const std::string& name) { return engine::FileUtils::getInstance()->fullPathForFilename(name); }
// A null name becomes an empty path, since building a std::string from null is undefined.
std::string fullPath(const char* name) { return name ? fullPath(std::string(name)) : std::string(); }
// The constant exists for its initialiser, which hands end to the Director at program start.
[[maybe_unused]] const bool registered = [] {
  engine::Director::whenEnded(SimpleAudioEngine::end);
  return true;
}();

// 1.5 becomes 1 and -0.2 becomes 0; NaN fails the comparison and gives 0 too.
float unit(float volume) { return volume > 0 ? std::min(volume, 1.f) : 0; }

}  // namespace

// After end this makes a new object, so a pointer kept from before must not be used.
SimpleAudioEngine* SimpleAudioEngine::getInstance() {
  if (!instance) instance = std::make_unique<SimpleAudioEngine>();
  return instance.get();
}
void SimpleAudioEngine::end() {
  auto* scripts = engine::ScriptEngineManager::getScriptEngine();
  // Told before the reset, while the address still belongs to a living object.
  if (scripts && instance) scripts->forgetObject(instance.get());
  instance.reset();
  // Goes before the audio manager, whose sound engine it was given a pointer to.
  bufferManager.reset();
  CDAudioManager::end();
}

// ---- Music ----

void SimpleAudioEngine::preloadBackgroundMusic(const char* filePath) {
  manager().preloadBackgroundMusic(fullPath(filePath));
}
void SimpleAudioEngine::playBackgroundMusic(const char* filePath, bool loop) {
  manager().playBackgroundMusic(fullPath(filePath), loop);
}
void SimpleAudioEngine::stopBackgroundMusic(bool) { manager().stopBackgroundMusic(); }
void SimpleAudioEngine::pauseBackgroundMusic() { manager().pauseBackgroundMusic(); }
void SimpleAudioEngine::resumeBackgroundMusic() { manager().resumeBackgroundMusic(); }
void SimpleAudioEngine::rewindBackgroundMusic() { manager().rewindBackgroundMusic(); }
bool SimpleAudioEngine::willPlayBackgroundMusic() { return manager().willPlayBackgroundMusic(); }
bool SimpleAudioEngine::isBackgroundMusicPlaying() { return manager().isBackgroundMusicPlaying(); }
float SimpleAudioEngine::getBackgroundMusicVolume() { return manager().backgroundMusic()->volume(); }
void SimpleAudioEngine::setBackgroundMusicVolume(float volume) { manager().backgroundMusic()->setVolume(unit(volume)); }

// ---- Effects ----

float SimpleAudioEngine::getEffectsVolume() { return effects().masterGain(); }
void SimpleAudioEngine::setEffectsVolume(float volume) { effects().setMasterGain(unit(volume)); }

// The result is the number that pauseEffect, resumeEffect and stopEffect take. Without a buffer
// the sound engine is not asked to play. Pitch, pan and gain are passed on unclamped, unlike the
// volumes.
unsigned SimpleAudioEngine::playEffect(const char* filePath, bool loop, float pitch, float pan, float gain) {
  const int buffer = buffers().bufferForFile(fullPath(filePath), true);
  return buffer == kCDBufferNone ? kCDSoundMuted : effects().playSound(buffer, 0, pitch, pan, gain, loop);
}
void SimpleAudioEngine::pauseEffect(unsigned effect) { effects().pauseSound(effect); }
void SimpleAudioEngine::pauseAllEffects() { effects().pauseAllSounds(); }
void SimpleAudioEngine::resumeEffect(unsigned effect) { effects().resumeSound(effect); }
void SimpleAudioEngine::resumeAllEffects() { effects().resumeAllSounds(); }
void SimpleAudioEngine::stopEffect(unsigned effect) { effects().stopSound(effect); }
void SimpleAudioEngine::stopAllEffects() { effects().stopAllSounds(); }
void SimpleAudioEngine::preloadEffect(const char* filePath) { buffers().bufferForFile(fullPath(filePath), true); }
// Buffers are requested and released by full path, so both must resolve a name alike.
void SimpleAudioEngine::unloadEffect(const char* filePath) { buffers().releaseBufferForFile(fullPath(filePath)); }

CDSoundSource* SimpleAudioEngine::soundSourceForFile(const std::string& filePath) {
  const int buffer = buffers().bufferForFile(fullPath(filePath), true);
  return buffer == kCDBufferNone ? nullptr : effects().soundSourceForSound(buffer, 0);
}

// ---- All of it ----

bool SimpleAudioEngine::mute() { return manager().mute(); }
void SimpleAudioEngine::setMute(bool mute) { manager().setMute(mute); }
bool SimpleAudioEngine::enabled() { return manager().enabled(); }
void SimpleAudioEngine::setEnabled(bool enabled) { manager().setEnabled(enabled); }

}  // namespace simpleaudio
