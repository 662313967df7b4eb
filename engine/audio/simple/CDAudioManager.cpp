#include "engine/audio/simple/CDAudioManager.h"

#include <optional>
#include <thread>
#include <utility>

namespace simpleaudio {

namespace {

using Category = kit::AudioSession::Category;

engine::RefPtr<CDAudioManager> shared;
std::optional<CDAudioManager::Mode> configured;
std::jthread opening;  // the device, for initAsynchronously
int state = 0;

}  // namespace

CDAudioManager* CDAudioManager::sharedManager() {
  if (opening.joinable()) opening.join();
  if (!shared) {
    shared = engine::RefPtr<CDAudioManager>::adopt(new CDAudioManager(configured.value_or(FxPlusMusicIfNoOtherAudio)));
    state = 2;
    CDNotices().tell("kCDN_AudioManagerInitialised");
  }
  return shared;
}
void CDAudioManager::configure(Mode mode) { configured = mode; }
void CDAudioManager::initAsynchronously(Mode mode) {
  if (state != 0) return;
  state = 1;
  configure(mode);
  // Opening the device is what takes long; the manager itself belongs to the main thread.
  opening = std::jthread([] {
    kit::AudioOutput::shared().open();
    kit::post([] {
      if (state == 1) sharedManager();
    });
  });
}
int CDAudioManager::sharedManagerState() { return state; }
void CDAudioManager::end() {
  if (opening.joinable()) opening.join();
  shared = nullptr;
  state = 0;
}

CDAudioManager::CDAudioManager(Mode mode) : effects(engine::RefPtr<CDSoundEngine>::adopt(new CDSoundEngine)) {
  for (auto& channel : channels) channel = engine::RefPtr<CDLongAudioSource>::adopt(new CDLongAudioSource);
  backgroundMusic()->setBackgroundMusic(true);
  setMode(mode);
  auto& session = kit::AudioSession::shared();
  session.onInterruptionBegan = [this] { audioSessionSetActive(false); };
  session.onInterruptionEnded = [this] { audioSessionSetActive(true); };
}
CDAudioManager::~CDAudioManager() {
  auto& session = kit::AudioSession::shared();
  session.onInterruptionBegan = session.onInterruptionEnded = nullptr;
  session.setActive(false);
}

void CDAudioManager::setMode(Mode value) {
  mode = value;
  Category category = Category::SoloAmbient;
  mayPlayMusic = true;
  if (mode == FxOnly) {
    category = Category::Ambient;
    mayPlayMusic = false;
  } else if (mode == MediaPlayback)
    category = Category::Playback;
  else if (mode == PlayAndRecord)
    category = Category::PlayAndRecord;
  else if (mode != FxPlusMusic && isOtherAudioPlaying()) {
    category = Category::Ambient;
    mayPlayMusic = false;
  }
  audioSessionSetCategory(category);
}

CDLongAudioSource* CDAudioManager::audioSourceForChannel(int channel) const {
  return channel == 0 || channel == 1 ? channels[channel].get() : nullptr;
}
CDLongAudioSource* CDAudioManager::audioSourceLoad(const std::string& filePath, int channel) {
  auto* source = audioSourceForChannel(channel);
  if (source) source->load(filePath);
  return source;
}

// ---- Music ----

void CDAudioManager::preloadBackgroundMusic(const std::string& filePath) {
  channels[0]->load(filePath);
  if (!isBackgroundMusicPlaying()) stopBackgroundMusic();  // else pause and resume would begin it
}
void CDAudioManager::playBackgroundMusic(const std::string& filePath, bool loop) {
  channels[0]->load(filePath);
  channels[0]->setNumberOfLoops(loop ? -1 : 0);
  if (mayPlayMusic && !muted) channels[0]->play();
}
void CDAudioManager::resumeBackgroundMusic() {
  if (mayPlayMusic && !muted && channels[0]->paused()) channels[0]->resume();
}
void CDAudioManager::setBackgroundMusicCompletionListener(std::function<void()> listener) {
  channels[0]->didFinishPlaying = [listener = std::move(listener)](CDLongAudioSource&) {
    if (listener) listener();
  };
}

void CDAudioManager::setMute(bool mute) {
  if (std::exchange(muted, mute) == mute) return;
  effects->setMute(mute);
  for (auto& channel : channels) channel->setMute(mute);
}
void CDAudioManager::setEnabled(bool enabled) {
  if (std::exchange(switchedOn, enabled) == enabled) return;
  effects->setEnabled(enabled);
  for (auto& channel : channels) channel->setEnabled(enabled);
}

// ---- While the application is not active ----

void CDAudioManager::setResignBehavior(ResignBehavior behavior, bool autoHandle) {
  resignBehavior = behavior;
  if (!autoHandle || lifeNotices) return;
  lifeNotices = kit::lifeNotices().listen([this](kit::Life step) {
    if (step == kit::Life::WillResignActive) applicationWillResignActive();
    if (step == kit::Life::DidBecomeActive) applicationDidBecomeActive();
    if (step == kit::Life::WillTerminate) stopBackgroundMusic();
  });
}
void CDAudioManager::applicationWillResignActive() {
  resigned = true;
  kit::AudioSession::shared().setCategory(Category::Ambient);
  if (resignBehavior == DoNothing) return;
  for (auto& channel : channels) channel->suspend(resignBehavior == StopPlay);
}
void CDAudioManager::applicationDidBecomeActive() {
  if (!std::exchange(resigned, false)) return;
  setMode(mode);
  if (resignBehavior != StopPlay || !mayPlayMusic) return;
  for (auto& channel : channels) channel->continueAfterSuspension();
}

}  // namespace simpleaudio
