// Writes small sound files for tests: tones whose pitch and loudness a test can find again in what is heard.
#pragma once
#include <cmath>
#include <cstdint>
#include <fstream>
#include <string>
#include <vector>

namespace support {

inline std::string writeTone(const std::string& path, double seconds, double hertz = 440, int channels = 1,
                             int rate = 44100, double loudness = 0.5) {
  std::vector<std::int16_t> samples;
  for (int i = 0; i < int(seconds * rate); ++i)
    for (int channel = 0; channel < channels; ++channel)
      samples.push_back(std::int16_t(std::sin(i * 2 * M_PI * hertz / rate) * loudness * 32767));
  std::ofstream file(path, std::ios::binary);
  auto number = [&](std::uint32_t value, int bytes) {
    for (int i = 0; i < bytes; ++i) file.put(char(value >> (8 * i)));
  };
  const auto size = std::uint32_t(samples.size() * 2);
  file << "RIFF";
  number(36 + size, 4);
  file << "WAVEfmt ";
  number(16, 4);
  number(1, 2);
  number(std::uint32_t(channels), 2);
  number(std::uint32_t(rate), 4);
  number(std::uint32_t(rate * channels * 2), 4);
  number(std::uint32_t(channels * 2), 2);
  number(16, 2);
  file << "data";
  number(size, 4);
  file.write(reinterpret_cast<const char*>(samples.data()), size);
  return path;
}

struct Heard {
  double left = 0, right = 0;  // loudness, root mean square from 0 to 1
  double hertz = 0;            // of the left channel, from its zero crossings
};
inline Heard listen(const std::vector<std::int16_t>& frames, int rate = 44100) {
  Heard heard;
  int crossings = 0;
  const auto count = frames.size() / 2;
  for (std::size_t i = 0; i < count; ++i) {
    heard.left += std::pow(frames[i * 2] / 32768.0, 2);
    heard.right += std::pow(frames[i * 2 + 1] / 32768.0, 2);
    if (i && (frames[i * 2] >= 0) != (frames[i * 2 - 2] >= 0)) ++crossings;
  }
  heard.left = std::sqrt(heard.left / double(count));
  heard.right = std::sqrt(heard.right / double(count));
  heard.hertz = crossings / 2.0 / (double(count) / rate);
  return heard;
}

}  // namespace support
