#include "engine/audio/engine/AudioCache.h"

#include <algorithm>

#include "engine/foundation/base/log.h"
#include "engine/foundation/base/tellMistake.h"
#include "kit/pcm.h"
#include "kit/sound.h"

namespace engine::experimental {

namespace {

constexpr std::size_t mostBytesInMemory = 1 << 20;

}  // namespace

AudioCache::Sound AudioCache::readData(const std::string& fullPath) {
  Sound sound;
  auto reader = kit::PcmReader::open(fullPath);
  if (!reader) {
    tellMistake("AudioEngine: this file can't be played: " + fullPath);
    return sound;
  }
  if (reader->channels() > 2) {
    tellMistake("AudioEngine: " + fullPath + ": Unsupported Format, channel count is greater than stereo");
    return sound;
  }
  sound.rate = reader->rate();
  sound.channels = reader->channels();

  // The length in the header may be an estimate, so what counts is how much there is to read.
  const std::size_t most = mostBytesInMemory / sizeof(std::int16_t) / std::size_t(sound.channels);
  std::size_t frames = 0;
  for (std::size_t block = std::min<std::size_t>(most + 1, 65536);;) {
    sound.samples.resize((frames + block) * std::size_t(sound.channels));
    auto got = reader->read(sound.samples.data() + frames * std::size_t(sound.channels), std::int64_t(block));
    frames += std::size_t(got);
    if (got == 0 || frames > most) break;
  }
  sound.streamed = frames > most;
  if (sound.streamed) reader->measure();
  sound.duration = double(sound.streamed ? std::size_t(reader->frames()) : frames) / sound.rate;
  if (sound.streamed) frames = 0;
  sound.samples.resize(frames * std::size_t(sound.channels));
  sound.valid = sound.streamed || frames > 0;
  return sound;
}

void AudioCache::take(Sound sound) {
  state = State::FAILED;
  if (!sound.valid) return;
  streamed = sound.streamed;
  duration = float(sound.duration);
  if (!streamed) {
    kit::AudioOutput::Scope scope(context);
    alGetError();
    alGenBuffers(1, &bufferId);
    alBufferData(bufferId, sound.channels == 1 ? AL_FORMAT_MONO16 : AL_FORMAT_STEREO16, sound.samples.data(),
                 int(sound.samples.size() * sizeof(std::int16_t)), sound.rate);
    if (ALenum error = alGetError()) {
      engine::log("%s: attaching audio to buffer fail: %x", __PRETTY_FUNCTION__, error);
      return;
    }
  }
  state = State::READY;
}

AudioCache::~AudioCache() {
  if (!bufferId) return;
  kit::AudioOutput::Scope scope(context);
  alDeleteBuffers(1, &bufferId);
}

}  // namespace engine::experimental
