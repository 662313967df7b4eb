#include "engine/audio/simple/CDSoundEngine.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/audio/simple/CDSoundSource.h"
#include "engine/audio/simple/CDUtilities.h"
#include "engine/foundation/base/make.h"
#include "engine/foundation/base/numbers.h"
#include "kit/app.h"
#include "kit/sound.h"

namespace simpleaudio {

using Scope = kit::AudioOutput::Scope;

namespace {

constexpr int mostSources = 32, firstBuffers = 64, moreBuffers = 16;

int mixerRate = 0;

bool readsGainBack(ALuint source) {
  constexpr float given = 0.7f;
  float read = 0;
  alSourcef(source, AL_GAIN, given);
  alGetSourcef(source, AL_GAIN, &read);
  alSourcef(source, AL_GAIN, 1);
  return read == given;
}

}  // namespace

kit::Signal<std::string>& CDNotices() {
  static kit::Signal<std::string> notices;
  return notices;
}

void CDSoundEngine::setMixerSampleRate(float hertz) { mixerRate = engine::toInt(hertz); }

CDSoundEngine::CDSoundEngine()
    : context(kit::AudioOutput::shared().newContext(mixerRate)), self(std::make_shared<CDSoundEngine*>(this)) {
  if (!context) return;
  Scope scope(context);
  growBuffers(firstBuffers - 1);
  for (int i = 0; i < mostSources; ++i) {
    Source source;
    alGetError();
    alGenSources(1, &source.id);
    if (readError()) break;
    sources.push_back(source);
  }
  gainReadsBack = !sources.empty() && readsGainBack(sources[0].id);
  defineSourceGroups({sourceTotal()});
}

CDSoundEngine::~CDSoundEngine() {
  *self = nullptr;
  loaders.shutdown();
  if (!context) return;
  {
    Scope scope(context);
    for (Source& source : sources) alDeleteSources(1, &source.id);
    for (Buffer& buffer : buffers) alDeleteBuffers(1, &buffer.id);
  }
  kit::AudioOutput::shared().drop(context);
}

// ---- Buffers ----

void CDSoundEngine::growBuffers(int soundId) {
  while (int(buffers.size()) <= soundId) {
    const int more = buffers.empty() ? firstBuffers : moreBuffers;
    for (int i = 0; i < more; ++i) {
      Buffer buffer;
      alGetError();
      alGenBuffers(1, &buffer.id);
      if (readError()) buffer.state = BufferState::Failed;
      buffers.push_back(buffer);
    }
  }
}

bool CDSoundEngine::loadBuffer(int soundId, const std::string& filePath) {
  auto sound = CDLoadOpenALAudioData(CDUtilities::fullPathFromRelativePath(filePath));
  if (!sound) CDUtilities::tellOfNoSound(filePath);
  return loadBufferFromData(soundId, sound ? *sound : CDSoundData{});
}

bool CDSoundEngine::loadBufferFromData(int soundId, const CDSoundData& sound) {
  if (!context || soundId < 0) return false;
  Scope scope(context);
  growBuffers(soundId);
  if (sound.bytes.empty()) {
    buffers[soundId].state = BufferState::Failed;
    return false;
  }
  if (buffers[soundId].state != BufferState::Empty && !unloadBuffer(soundId)) return false;

  Buffer& buffer = buffers[soundId];
  const int frameSize = sound.format == AL_FORMAT_STEREO16 ? 4 : sound.format == AL_FORMAT_MONO8 ? 1 : 2;
  const int size = int(sound.bytes.size()) / frameSize * frameSize;  // OpenAL refuses part of a frame
  alGetError();
  alBufferData(buffer.id, sound.format, sound.bytes.data(), size, sound.rate);
  if (readError()) {
    buffer.state = BufferState::Failed;
    return false;
  }
  buffer = {buffer.id, BufferState::Loaded, sound.format, size, sound.rate};
  return true;
}

bool CDSoundEngine::unloadBuffer(int soundId) {
  if (!context || soundId < 0 || soundId >= int(buffers.size())) return false;
  Scope scope(context);
  Buffer& buffer = buffers[soundId];
  for (Source& source : sources) {
    if (!buffer.id || source.buffer != buffer.id) continue;
    alSourceStop(source.id);
    alSourcei(source.id, AL_BUFFER, 0);
    source.buffer = 0;
  }
  alGetError();
  if (buffer.id) alDeleteBuffers(1, &buffer.id);
  if (readError()) {
    buffer.state = BufferState::Failed;
    return false;
  }
  buffer = {};
  alGenBuffers(1, &buffer.id);
  if (readError()) {
    buffer.state = BufferState::Failed;
    return false;
  }
  return true;
}

void CDSoundEngine::loadBuffersAsynchronously(std::vector<CDBufferLoadRequest> requests) {
  progress = 0;
  for (auto& request : requests) request.filePath = CDUtilities::fullPathFromRelativePath(request.filePath);
  loaders.queueTask([requests = std::move(requests), self = self] {
    for (std::size_t i = 0; i < requests.size(); ++i) {
      auto sound = std::make_shared<std::optional<CDSoundData>>(CDLoadOpenALAudioData(requests[i].filePath));
      kit::post([=, soundId = requests[i].soundId, count = requests.size()] {
        CDSoundEngine* engine = *self;
        if (!engine) return;
        engine->loadBufferFromData(soundId, *sound ? **sound : CDSoundData{});
        engine->progress = float(i + 1) / float(count);
      });
    }
    kit::post([self] {
      if (!*self) return;
      (*self)->progress = 1;
      CDNotices().tell("kCDN_AsynchLoadComplete");
    });
  });
}

bool CDSoundEngine::validateBufferId(int soundId) const {
  return soundId >= 0 && soundId < int(buffers.size()) && buffers[soundId].state == BufferState::Loaded;
}
float CDSoundEngine::bufferDurationInSeconds(int soundId) const {
  if (!validateBufferId(soundId)) return -1;
  const Buffer& buffer = buffers[soundId];
  const float seconds = float(buffer.size) / float(buffer.frequency);
  if (buffer.format == AL_FORMAT_MONO8) return seconds;
  return buffer.format == AL_FORMAT_STEREO16 ? seconds / 4 : seconds / 2;
}
int CDSoundEngine::bufferSizeInBytes(int soundId) const {
  return validateBufferId(soundId) ? buffers[soundId].size : -1;
}
int CDSoundEngine::bufferFrequencyInHertz(int soundId) const {
  return validateBufferId(soundId) ? buffers[soundId].frequency : -1;
}

// ---- Playing ----

bool CDSoundEngine::isPlaying(ALuint source) const {
  ALint state = 0;
  alGetSourcei(source, AL_SOURCE_STATE, &state);
  return state == AL_PLAYING;
}

// Sources go round in turn, so that in a busy group the oldest sound gives way to the new one.
int CDSoundEngine::takeSource(int groupId) {
  if (groupId < 0 || groupId >= int(groups.size())) return -1;
  Group& group = groups[groupId];
  const int total = int(group.sources.size());
  for (int i = 0; i < total; ++i) {
    const int place = (group.next + i) % total;
    const Source& source = sources[group.sources[place]];
    if (source.kept || (group.nonInterruptible && isPlaying(source.id))) continue;
    group.next = (place + 1) % total;
    return group.sources[place];
  }
  return -1;
}

bool CDSoundEngine::attach(int index, int soundId) {
  if (!validateBufferId(soundId)) return false;
  Source& source = sources[index];
  alSourceStop(source.id);  // in any state: a paused source refuses another buffer and would play its old sound
  alGetError();
  alSourcei(source.id, AL_BUFFER, ALint(buffers[soundId].id));
  if (readError()) return false;
  source.buffer = buffers[soundId].id;
  return true;
}

unsigned CDSoundEngine::playSound(int soundId, int groupId, float pitch, float pan, float gain, bool loop) {
  if (!switchedOn || !context || !validateBufferId(soundId)) return kCDSoundMuted;
  if (groupId >= 0 && groupId < int(groups.size()) && groups[groupId].blocked) return kCDSoundMuted;
  if (kit::AudioOutput::shared().interrupted()) {
    CDNotices().tell("kCDN_BadAlContext");
    return kCDNoSource;
  }
  Scope scope(context);
  const int index = takeSource(groupId);
  if (index < 0) return kCDNoSource;
  const ALuint source = sources[index].id;
  alGetError();
  if (attach(index, soundId)) {
    alSourcef(source, AL_PITCH, std::max(0.f, pitch));  // refused, the last sound's pitch would stay
    alSourcei(source, AL_LOOPING, loop);
    alSourcef(source, AL_GAIN, std::max(0.f, gain));
    alSource3f(source, AL_POSITION, pan, 0, -std::sqrt(std::max(0.f, 1 - pan * pan)));
    alGetError();
    alSourcePlay(source);
    if (!readError()) return source;
  }
  return kCDNoSource;
}

CDSoundSource* CDSoundEngine::soundSourceForSound(int soundId, int groupId) {
  if (!context) return nullptr;
  Scope scope(context);
  const int index = takeSource(groupId);
  if (index < 0 || !attach(index, soundId)) return nullptr;
  return autoreleased(new CDSoundSource(this, index, soundId));
}

void CDSoundEngine::stopSound(unsigned source) {
  Scope scope(context);
  alSourceStop(source);
  alGetError();  // any number may come from a script
}
void CDSoundEngine::pauseSound(unsigned source) {
  Scope scope(context);
  alSourcePause(source);
  alGetError();
}
void CDSoundEngine::resumeSound(unsigned source) {
  Scope scope(context);
  ALint state = 0;
  alGetSourcei(source, AL_SOURCE_STATE, &state);
  if (state == AL_PAUSED) alSourcePlay(source);
  alGetError();
}
void CDSoundEngine::stopAllSounds() {
  for (Source& source : sources) stopSound(source.id);
}
void CDSoundEngine::pauseAllSounds() {
  for (Source& source : sources) pauseSound(source.id);
}
void CDSoundEngine::resumeAllSounds() {
  for (Source& source : sources) resumeSound(source.id);
}

// ---- Groups ----

void CDSoundEngine::defineSourceGroups(const std::vector<int>& sizes) {
  if (!groups.empty()) stopAllSounds();
  groups.clear();
  int first = 0;
  for (int size : sizes) {
    Group group;
    for (int i = 0; i < size && first < sourceTotal(); ++i) group.sources.push_back(first++);
    groups.push_back(std::move(group));
  }
}
void CDSoundEngine::stopSourceGroup(int group) {
  if (group < 0 || group >= sourceGroupTotal()) return;
  for (int index : groups[group].sources) stopSound(sources[index].id);
}
void CDSoundEngine::setSourceGroupNonInterruptible(int group, bool nonInterruptible) {
  if (group >= 0 && group < sourceGroupTotal()) groups[group].nonInterruptible = nonInterruptible;
}
void CDSoundEngine::setSourceGroupEnabled(int group, bool enabled) {
  if (group < 0 || group >= sourceGroupTotal()) return;
  groups[group].blocked = enabled;
  if (enabled) stopSourceGroup(group);
}
bool CDSoundEngine::sourceGroupEnabled(int group) const {
  return group >= 0 && group < sourceGroupTotal() && groups[group].blocked;
}

// ---- All of it ----

float CDSoundEngine::masterGain() const {
  if (muted || !context) return gainBeforeMute;
  Scope scope(context);
  ALfloat gain = gainBeforeMute;
  alGetListenerf(AL_GAIN, &gain);
  return gain;
}
void CDSoundEngine::setMasterGain(float gain) {
  gainBeforeMute = gain;
  if (muted) return;
  Scope scope(context);
  alListenerf(AL_GAIN, gain);
}
void CDSoundEngine::setMute(bool mute) {
  if (mute == muted) return;
  const float gain = masterGain();
  muted = mute;
  gainBeforeMute = gain;
  Scope scope(context);
  alListenerf(AL_GAIN, muted ? 0 : gain);
}
void CDSoundEngine::setEnabled(bool enabled) {
  if (enabled == switchedOn) return;
  switchedOn = enabled;
  if (!enabled) stopAllSounds();
}

}  // namespace simpleaudio
