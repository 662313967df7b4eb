#include "engine/audio/simple/CDSoundData.h"

#include <AL/al.h>
#include <strings.h>

#include <cstring>

#include "kit/pcm.h"

namespace simpleaudio {

namespace {

constexpr std::size_t mostBytes = 256u << 20;

}  // namespace

std::optional<CDSoundData> CDLoadOpenALAudioData(const std::string& path) {
  const auto name = path.find_last_of('/') + 1, dot = path.find_last_of('.');
  const bool stored = dot == std::string::npos || dot < name || !strcasecmp(path.c_str() + dot, ".wav");
  return stored ? CDLoadWaveData(path) : CDLoadConvertedAudioData(path);
}

std::optional<CDSoundData> CDLoadWaveData(const std::string& path) {
  auto reader = kit::PcmReader::open(path);
  if (!reader || reader->channels() > 2 || !reader->storedBits()) return {};
  const bool wide = reader->storedBits() == 16;
  const int mono = wide ? AL_FORMAT_MONO16 : AL_FORMAT_MONO8, stereo = wide ? AL_FORMAT_STEREO16 : AL_FORMAT_STEREO8;
  return CDSoundData{reader->channels() == 2 ? stereo : mono, reader->rate(), reader->readStored(mostBytes)};
}

std::optional<CDSoundData> CDLoadConvertedAudioData(const std::string& path) {
  auto reader = kit::PcmReader::open(path);
  if (!reader || reader->channels() > 2) return {};
  CDSoundData sound{reader->channels() == 2 ? AL_FORMAT_STEREO16 : AL_FORMAT_MONO16, reader->rate(), {}};
  const std::size_t frameSize = std::size_t(reader->channels()) * sizeof(std::int16_t);
  std::vector<std::int16_t> block(16384 * std::size_t(reader->channels()));
  while (auto frames = reader->read(block.data(), 16384)) {
    if (sound.bytes.size() > mostBytes) return {};
    auto bytes = reinterpret_cast<const std::uint8_t*>(block.data());
    sound.bytes.insert(sound.bytes.end(), bytes, bytes + std::size_t(frames) * frameSize);
  }
  return sound;
}

}  // namespace simpleaudio
