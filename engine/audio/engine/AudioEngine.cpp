#include "engine/audio/engine/AudioEngine.h"

#include <algorithm>
#include <map>
#include <memory>

#include "engine/audio/engine/AudioEngineImpl.h"
#include "engine/director/Director.h"
#include "engine/foundation/base/log.h"
#include "engine/platform/files/FileUtils.h"
#include "kit/clock.h"

namespace engine::experimental {

namespace {

[[maybe_unused]] const bool registered = [] {
  Director::whenEnded(AudioEngine::end);
  return true;
}();

constexpr double noDelay = 0.0001;

struct ProfileRecord {
  AudioProfile profile;
  double lastPlay = 0;  // by the monotonic clock; 0 before the first
  int playing = 0;
};
struct AudioInfo {
  std::string filePath;
  ProfileRecord* profile;
  float volume;
  bool loop;
  float duration = -1;
  int state = AudioEngine::INITIALIZING;
  bool ending = false;  // its callback waits or runs: still readable, but it counts for no limit
};

RefPtr<AudioEngineImpl> impl;
std::map<int, AudioInfo> infos;
std::map<std::string, std::unique_ptr<ProfileRecord>> profiles;
std::unique_ptr<ProfileRecord> defaultProfile;
int maxInstances = AudioEngineImpl::sourceCount;

AudioInfo* infoOf(int audioId) {
  auto found = infos.find(audioId);
  return found == infos.end() ? nullptr : &found->second;
}
AudioInfo* startedInfo(int audioId) {
  AudioInfo* info = infoOf(audioId);
  return info && info->state != AudioEngine::INITIALIZING ? info : nullptr;
}
float unit(float volume) { return volume > 0 ? std::min(volume, 1.f) : 0; }
int playing() {
  return int(std::count_if(infos.begin(), infos.end(), [](auto& entry) { return !entry.second.ending; }));
}
void letGo(AudioInfo& info) {
  if (info.profile && !info.ending) --info.profile->playing;
  info.ending = true;
}
void remove(int audioId) {
  if (AudioInfo* info = infoOf(audioId)) {
    letGo(*info);
    infos.erase(audioId);
  }
}
void endProfile(std::unique_ptr<ProfileRecord> record) {
  if (record && AudioEngine::onProfileEnd) AudioEngine::onProfileEnd(&record->profile);
}

ProfileRecord* recordFor(const AudioProfile* profile) {
  if (!profile || (defaultProfile && profile == &defaultProfile->profile)) return defaultProfile.get();
  auto& record = profiles[profile->name];
  if (!record) record = std::make_unique<ProfileRecord>();
  if (&record->profile != profile) record->profile = *profile;
  return record.get();
}

bool allowed(const std::string& filePath, const ProfileRecord* record) {
  if (playing() >= maxInstances) {
    engine::log("Fail to play %s cause by limited max instance of AudioEngine", filePath.c_str());
    return false;
  }
  if (!record) return true;
  const AudioProfile& profile = record->profile;
  if (profile.maxInstances && record->playing >= int(std::min(profile.maxInstances, 1000u))) {
    engine::log("Fail to play %s cause by limited max instance of AudioProfile", filePath.c_str());
    return false;
  }
  if (profile.minDelay > noDelay && record->lastPlay > 0 &&
      kit::monotonicSeconds() - record->lastPlay <= profile.minDelay) {
    engine::log("Fail to play %s cause by limited minimum delay", filePath.c_str());
    return false;
  }
  return true;
}

}  // namespace

bool AudioEngine::lazyInit() {
  if (impl) return true;
  auto fresh = RefPtr<AudioEngineImpl>::adopt(new AudioEngineImpl);
  if (!fresh->init()) return false;
  impl = fresh;
  return true;
}

void AudioEngine::end() {
  impl = nullptr;
  infos.clear();
  auto old = std::move(profiles);
  profiles.clear();
  for (auto& [name, record] : old) endProfile(std::move(record));
  endProfile(std::move(defaultProfile));
}

// ---- Playing ----

int AudioEngine::play2d(const std::string& filePath, bool loop, float volume, const AudioProfile* profile) {
  if (impl) impl->freeEnded();  // in a pause of the game nothing else does, and they would count for the limits
  if (!lazyInit() || !FileUtils::getInstance()->isFileExist(filePath)) return INVALID_AUDIO_ID;
  ProfileRecord* record = recordFor(profile);
  if (!allowed(filePath, record)) return INVALID_AUDIO_ID;

  volume = unit(volume);
  const int audioId = impl->play2d(filePath, loop, volume);
  if (audioId == INVALID_AUDIO_ID) return audioId;
  AudioInfo info{filePath, record, volume, loop};
  if (impl->isReady(audioId)) info.state = PLAYING;
  infos.emplace(audioId, std::move(info));
  if (record) {
    record->lastPlay = kit::monotonicSeconds();
    ++record->playing;
  }
  return audioId;
}

void AudioEngine::started(int audioId) {
  if (AudioInfo* info = infoOf(audioId)) info->state = PLAYING;
}

void AudioEngine::ended(int audioId) {
  if (AudioInfo* info = infoOf(audioId)) letGo(*info);
}

void AudioEngine::finished(int audioId, const std::function<void(int, const std::string&)>& callback) {
  if (AudioInfo* info = infoOf(audioId)) {
    const std::string filePath = info->filePath;
    if (callback) callback(audioId, filePath);
  }
  remove(audioId);
}

// ---- One sound ----

void AudioEngine::setLoop(int audioId, bool loop) {
  AudioInfo* info = infoOf(audioId);
  if (!info || info->loop == loop) return;
  impl->setLoop(audioId, loop);
  info->loop = loop;
}
bool AudioEngine::isLoop(int audioId) {
  if (AudioInfo* info = infoOf(audioId)) return info->loop;
  engine::log("AudioEngine::isLoop-->The audio instance %d is non-existent", audioId);
  return false;
}
void AudioEngine::setVolume(int audioId, float volume) {
  AudioInfo* info = infoOf(audioId);
  volume = unit(volume);
  if (!info || info->volume == volume) return;
  impl->setVolume(audioId, volume);
  info->volume = volume;
}
float AudioEngine::getVolume(int audioId) {
  if (AudioInfo* info = infoOf(audioId)) return info->volume;
  engine::log("AudioEngine::getVolume-->The audio instance %d is non-existent", audioId);
  return 0;
}
void AudioEngine::pause(int audioId) {
  AudioInfo* info = infoOf(audioId);
  if (info && info->state == PLAYING && impl->pause(audioId)) info->state = PAUSED;
}
void AudioEngine::resume(int audioId) {
  AudioInfo* info = infoOf(audioId);
  if (info && info->state == PAUSED && impl->resume(audioId)) info->state = PLAYING;
}
void AudioEngine::pauseAll() {
  for (auto& [audioId, info] : infos) pause(audioId);
}
void AudioEngine::resumeAll() {
  for (auto& [audioId, info] : infos) resume(audioId);
}
void AudioEngine::stop(int audioId) {
  if (!infoOf(audioId)) return;
  impl->stop(audioId);
  remove(audioId);
}
void AudioEngine::stopAll() {
  if (!impl) return;
  impl->stopAll();
  for (auto& [audioId, info] : infos) letGo(info);
  infos.clear();
}
bool AudioEngine::setCurrentTime(int audioId, float time) {
  return startedInfo(audioId) && impl->setCurrentTime(audioId, time);
}
float AudioEngine::getCurrentTime(int audioId) { return startedInfo(audioId) ? impl->getCurrentTime(audioId) : 0; }
float AudioEngine::getDuration(int audioId) {
  AudioInfo* info = startedInfo(audioId);
  if (!info) return -1;
  if (info->duration < 0) info->duration = impl->getDuration(audioId);
  return info->duration;
}
int AudioEngine::getState(int audioId) {
  AudioInfo* info = infoOf(audioId);
  return info ? info->state : int(ERROR);
}
void AudioEngine::setFinishCallback(int audioId, std::function<void(int, const std::string&)> callback) {
  if (infoOf(audioId)) impl->setFinishCallback(audioId, std::move(callback));
}

// ---- Limits and caches ----

int AudioEngine::getMaxAudioInstance() { return maxInstances; }
bool AudioEngine::setMaxAudioInstance(int count) {
  if (count < 1 || count > AudioEngineImpl::sourceCount) return false;
  maxInstances = count;
  return true;
}
void AudioEngine::uncache(const std::string& filePath) {
  if (!impl) return;
  std::vector<int> ids;
  for (auto& [audioId, info] : infos)
    if (info.filePath == filePath) ids.push_back(audioId);
  for (int audioId : ids) stop(audioId);
  impl->uncache(filePath);
}
void AudioEngine::uncacheAll() {
  if (!impl) return;
  stopAll();
  impl->uncacheAll();
}

AudioProfile* AudioEngine::getDefaultProfile() {
  if (!defaultProfile) defaultProfile = std::make_unique<ProfileRecord>();
  return &defaultProfile->profile;
}
AudioProfile* AudioEngine::getProfile(int audioId) {
  AudioInfo* info = infoOf(audioId);
  return info && info->profile ? &info->profile->profile : nullptr;
}
AudioProfile* AudioEngine::getProfile(const std::string& profileName) {
  auto found = profiles.find(profileName);
  return found == profiles.end() ? nullptr : &found->second->profile;
}

}  // namespace engine::experimental
