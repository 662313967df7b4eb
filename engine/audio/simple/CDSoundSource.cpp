#include "engine/audio/simple/CDSoundSource.h"

#include <algorithm>
#include <cmath>

#include "kit/sound.h"

namespace simpleaudio {

using Scope = kit::AudioOutput::Scope;

CDSoundSource::CDSoundSource(CDSoundEngine* engine, int sourceIndex, int soundId)
    : engine(engine), index(sourceIndex), sound(soundId) {
  engine->sources[std::size_t(index)].kept = true;
  setPitch(1);
  setPan(0);
  setGain(1);
  setLooping(false);
}
CDSoundSource::~CDSoundSource() {
  if (engine) engine->sources[std::size_t(index)].kept = false;
}

// Runs one change on the source and keeps its error.
template <class Change>
bool CDSoundSource::change(Change change) {
  if (!engine) return false;
  Scope scope(engine->context);
  alGetError();
  change(engine->sources[std::size_t(index)].id);
  error = alGetError();
  return !error;
}

bool CDSoundSource::play() {
  if (!switchedOn) return false;
  if (kit::AudioOutput::shared().interrupted()) {
    CDNotices().tell("kCDN_BadAlContext");
    return false;
  }
  return change([](ALuint source) { alSourcePlay(source); });
}
bool CDSoundSource::pause() {
  return change([](ALuint source) { alSourcePause(source); });
}
bool CDSoundSource::stop() {
  return change([](ALuint source) { alSourceStop(source); });
}
bool CDSoundSource::rewind() {
  return change([](ALuint source) { alSourceRewind(source); });
}

float CDSoundSource::get(ALenum property) const {
  if (!engine) return 0;
  Scope scope(engine->context);
  ALfloat value = 0;
  alGetSourcef(engine->sources[std::size_t(index)].id, property, &value);
  return value;
}
void CDSoundSource::set(ALenum property, float value) {
  change([=](ALuint source) { alSourcef(source, property, value); });
}
bool CDSoundSource::isPlaying() const {
  if (!engine) return false;
  Scope scope(engine->context);
  return engine->isPlaying(engine->sources[std::size_t(index)].id);
}
void CDSoundSource::setGain(float gain) {
  gainBeforeMute = gain;
  if (!muted) set(AL_GAIN, gain);
}
void CDSoundSource::setPan(float pan) {
  panning = pan;
  change([=](ALuint source) { alSource3f(source, AL_POSITION, pan, 0, -std::sqrt(std::max(0.f, 1 - pan * pan))); });
}
bool CDSoundSource::looping() const {
  if (!engine) return false;
  Scope scope(engine->context);
  ALint value = 0;
  alGetSourcei(engine->sources[std::size_t(index)].id, AL_LOOPING, &value);
  return value;
}
void CDSoundSource::setLooping(bool looping) {
  change([=](ALuint source) { alSourcei(source, AL_LOOPING, looping); });
}
void CDSoundSource::setSoundId(int soundId) {
  if (!engine) return;
  Scope scope(engine->context);
  if (engine->attach(index, soundId)) sound = soundId;
}
void CDSoundSource::setMute(bool mute) {
  if (mute == muted) return;
  const float before = gain();
  muted = mute;
  gainBeforeMute = before;
  set(AL_GAIN, muted ? 0 : before);
}
void CDSoundSource::setEnabled(bool enabled) {
  if (enabled == switchedOn) return;
  switchedOn = enabled;
  if (!enabled) stop();
}

}  // namespace simpleaudio
