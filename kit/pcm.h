// Reads a sound file (WAV, AIFF, CAF, FLAC, Ogg, MP3) as 16-bit samples. A length from the header may be an estimate:
// trust the frames that were read.
#pragma once
#include <cstddef>
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

struct mpg123_handle_struct;
struct sf_private_tag;

namespace kit {

class PcmReader {
 public:
  static std::unique_ptr<PcmReader> open(const std::string& path);  // null: no such file, or no sound
  ~PcmReader();

  int rate() const { return sampleRate; }
  int channels() const { return channelCount; }
  std::int64_t frames() const { return frameCount; }  // 0: an MP3 that does not tell its length before its end
  void measure();                                     // tells it all the same, but may take a tenth of a second
  std::int64_t read(std::int16_t* samples, std::int64_t frames);  // the frames really read; 0 at the end
  bool seek(std::int64_t frame);

  // The samples as the file stores them, when they are plain little-endian PCM of 8 or 16 bits.
  int storedBits() const { return bits; }                       // else 0
  std::vector<std::uint8_t> readStored(std::size_t mostBytes);  // nothing when there are more

 private:
  PcmReader() = default;
  bool openMp3(const std::string& path, std::int64_t& frames);

  sf_private_tag* file = nullptr;
  mpg123_handle_struct* mp3 = nullptr;  // reads in its place
  int sampleRate = 0, channelCount = 0, bits = 0;
  std::int64_t frameCount = 0;
  std::vector<float> floats;  // of the last read
};

}  // namespace kit
