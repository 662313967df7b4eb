#include "engine/audio/engine/AudioEngineImpl.h"

#include <utility>

#include "engine/audio/engine/AudioEngine.h"
#include "engine/director/Director.h"
#include "engine/foundation/base/log.h"
#include "engine/foundation/base/tellMistake.h"
#include "engine/foundation/time/Scheduler.h"
#include "engine/platform/files/FileUtils.h"
#include "kit/app.h"
#include "kit/sound.h"

namespace engine::experimental {

namespace {

constexpr float updateInterval = 0.05f;
int nextAudioId = 0;  // goes on counting when the engine ends, so that an old id never steers a new sound

bool report(const char* function, int audioId, const AudioPlayer& player) {
  engine::log("%s: audio id = %d, error = %x", function, audioId, player.lastError());
  return false;
}

}  // namespace

AudioEngineImpl::AudioEngineImpl() = default;

bool AudioEngineImpl::init() {
  context = kit::AudioOutput::shared().newContext();
  if (!context) return false;
  kit::AudioOutput::Scope scope(context);
  alGetError();
  sources.resize(sourceCount);
  alGenSources(sourceCount, sources.data());
  if (ALenum error = alGetError()) {
    engine::log("%s:generating sources fail! error = %x", __PRETTY_FUNCTION__, error);
    sources.clear();
    return false;
  }
  freeSources.assign(sources.rbegin(), sources.rend());
  scheduler = Director::getInstance()->getScheduler();
  return true;
}

AudioEngineImpl::~AudioEngineImpl() {
  loaders.shutdown();
  if (updating) scheduler->unscheduleAllForTarget(this);
  players.clear();
  caches.clear();
  if (!context) return;
  {
    kit::AudioOutput::Scope scope(context);
    alDeleteSources(int(sources.size()), sources.data());
  }
  kit::AudioOutput::shared().drop(context);
}

AudioPlayer* AudioEngineImpl::playerOf(int audioId) const {
  auto found = players.find(audioId);
  return found == players.end() ? nullptr : found->second.get();
}
bool AudioEngineImpl::isReady(int audioId) const {
  AudioPlayer* player = playerOf(audioId);
  return player && player->isReady();
}

// ---- Playing ----

int AudioEngineImpl::play2d(const std::string& filePath, bool loop, float volume) {
  if (freeSources.empty()) return -1;
  const int audioId = nextAudioId++;
  players[audioId] = std::make_unique<AudioPlayer>(context, freeSources.back(), loop, volume);
  freeSources.pop_back();

  auto cache = cacheOf(filePath);
  if (cache->state == AudioCache::State::READY)
    start(audioId, cache);
  else
    cache->waiting.push_back(audioId);

  if (!std::exchange(updating, true)) scheduler->schedule(&AudioEngineImpl::update, this, updateInterval, false);
  return audioId;
}

std::shared_ptr<AudioCache> AudioEngineImpl::cacheOf(const std::string& filePath) {
  auto& cache = caches[filePath];
  if (cache) return cache;
  cache = std::make_shared<AudioCache>(context, FileUtils::getInstance()->fullPathForFilename(filePath));
  loaders.queueTask([this, filePath, fullPath = cache->fullPath, askedBy = callingLine(),
                     waiting = std::weak_ptr<AudioCache>(cache)] {
    const OnBehalfOf script(askedBy);
    auto sound = std::make_shared<AudioCache::Sound>(AudioCache::readData(fullPath));
    kit::post([this, filePath, waiting, sound] {
      // A cache that still lives belongs to an engine that does.
      if (auto cache = waiting.lock()) decoded(filePath, cache, std::move(*sound));
    });
  });
  return cache;
}

void AudioEngineImpl::decoded(const std::string& filePath, const std::shared_ptr<AudioCache>& cache,
                              AudioCache::Sound sound) {
  cache->take(std::move(sound));
  if (cache->state == AudioCache::State::FAILED) caches.erase(filePath);  // the file may be there next time
  for (int audioId : std::exchange(cache->waiting, {})) start(audioId, cache);
}

void AudioEngineImpl::start(int audioId, const std::shared_ptr<AudioCache>& cache) {
  AudioPlayer* player = playerOf(audioId);
  if (!player) return;  // stopped while it waited
  if (player->play2d(cache)) AudioEngine::started(audioId);
}

void AudioEngineImpl::freeEnded() {
  for (auto entry = players.begin(); entry != players.end();) {
    auto& [audioId, player] = *entry;
    if (!player->isFinished()) {
      ++entry;
      continue;
    }
    ended[audioId] = std::move(player->finishCallback);
    AudioEngine::ended(audioId);
    freeSources.push_back(player->source);
    entry = players.erase(entry);
  }
}

void AudioEngineImpl::update(float) {
  RefPtr<AudioEngineImpl> self(this);
  freeEnded();
  const int next = nextAudioId;  // what a callback plays may end at once, and is told in the next update
  while (!ended.empty() && ended.begin()->first < next) {
    const auto first = ended.extract(ended.begin());
    AudioEngine::finished(first.key(), first.mapped());
  }
  if (players.empty() && ended.empty() && std::exchange(updating, false)) scheduler->unscheduleAllForTarget(this);
}

// ---- One sound ----

void AudioEngineImpl::setVolume(int audioId, float volume) {
  AudioPlayer* player = playerOf(audioId);
  if (player && !player->setVolume(volume)) report(__PRETTY_FUNCTION__, audioId, *player);
}
void AudioEngineImpl::setLoop(int audioId, bool loop) {
  AudioPlayer* player = playerOf(audioId);
  if (player && !player->setLoop(loop)) report(__PRETTY_FUNCTION__, audioId, *player);
}
bool AudioEngineImpl::pause(int audioId) {
  AudioPlayer* player = playerOf(audioId);
  return player && (player->pause() || report(__PRETTY_FUNCTION__, audioId, *player));
}
bool AudioEngineImpl::resume(int audioId) {
  AudioPlayer* player = playerOf(audioId);
  return player && (player->resume() || report(__PRETTY_FUNCTION__, audioId, *player));
}
bool AudioEngineImpl::stop(int audioId) {
  auto found = players.find(audioId);
  if (found == players.end()) return false;
  const bool stopped = found->second->stop();
  if (!stopped) report(__PRETTY_FUNCTION__, audioId, *found->second);
  auto player = std::move(found->second);
  players.erase(found);
  freeSources.push_back(player->source);
  return stopped;
}
void AudioEngineImpl::stopAll() {
  players.clear();
  freeSources.assign(sources.rbegin(), sources.rend());
}
float AudioEngineImpl::getDuration(int audioId) const {
  AudioPlayer* player = playerOf(audioId);
  return player ? player->getDuration() : -1;
}
float AudioEngineImpl::getCurrentTime(int audioId) const {
  AudioPlayer* player = playerOf(audioId);
  return player ? player->getCurrentTime() : 0;
}
bool AudioEngineImpl::setCurrentTime(int audioId, float time) {
  AudioPlayer* player = playerOf(audioId);
  return player && (player->setCurrentTime(time) || report(__PRETTY_FUNCTION__, audioId, *player));
}
void AudioEngineImpl::setFinishCallback(int audioId, std::function<void(int, const std::string&)> callback) {
  if (AudioPlayer* player = playerOf(audioId))
    player->finishCallback = std::move(callback);
  else if (auto waiting = ended.find(audioId); waiting != ended.end())
    waiting->second = std::move(callback);
}

void AudioEngineImpl::uncache(const std::string& filePath) { caches.erase(filePath); }
void AudioEngineImpl::uncacheAll() { caches.clear(); }

}  // namespace engine::experimental
