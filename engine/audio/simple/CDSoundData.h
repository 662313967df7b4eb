// Reads a short sound file as samples that OpenAL accepts.
#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

namespace simpleaudio {

struct CDSoundData {
  int format;  // AL_FORMAT_…
  int rate;
  std::vector<std::uint8_t> bytes;
};

// Chooses the reader by the file's ending. On any thread.
std::optional<CDSoundData> CDLoadOpenALAudioData(const std::string& path);
std::optional<CDSoundData> CDLoadWaveData(const std::string& path);  // as stored: 8 or 16 bits
std::optional<CDSoundData> CDLoadConvertedAudioData(const std::string& path);

}  // namespace simpleaudio
