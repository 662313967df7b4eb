#include "kit/pcm.h"

#include <sndfile.h>

#include <algorithm>
#include <cmath>
#include <filesystem>

namespace kit {

namespace {

constexpr int highestRate = 768'000;  // a tenth of a second is a block of memory

}  // namespace

std::unique_ptr<PcmReader> PcmReader::open(const std::string& path) {
  std::error_code error;
  if (!std::filesystem::is_regular_file(path, error)) return nullptr;
  SF_INFO info{};
  SNDFILE* file = sf_open(path.c_str(), SFM_READ, &info);
  if (!file) return nullptr;
  std::unique_ptr<PcmReader> reader(new PcmReader);
  reader->file = file;
  if (info.samplerate < 1 || info.samplerate > highestRate || info.channels < 1) return nullptr;
  reader->sampleRate = info.samplerate;
  reader->channelCount = info.channels;
  reader->frameCount = std::max<std::int64_t>(info.frames, 0);
  const int kind = info.format & SF_FORMAT_SUBMASK;
  const bool little =
      (info.format & SF_FORMAT_TYPEMASK) == SF_FORMAT_WAV || (info.format & SF_FORMAT_TYPEMASK) == SF_FORMAT_WAVEX;
  if (little && (info.format & SF_FORMAT_ENDMASK) != SF_ENDIAN_BIG)
    reader->bits = kind == SF_FORMAT_PCM_U8 ? 8 : kind == SF_FORMAT_PCM_16 ? 16 : 0;
  return reader;
}

PcmReader::~PcmReader() { sf_close(file); }

std::int64_t PcmReader::read(std::int16_t* samples, std::int64_t frames) {
  // Asked for whole numbers, the library neither scales the floats of a file nor clips what is too loud.
  floats.resize(std::size_t(frames * channelCount));
  const std::int64_t count = std::max<std::int64_t>(sf_readf_float(file, floats.data(), frames), 0);
  std::transform(floats.begin(), floats.begin() + count * channelCount, samples, [](float sample) {
    return std::int16_t(std::isnan(sample) ? 0 : std::clamp(sample * 32768, -32768.f, 32767.f));
  });
  return count;
}

bool PcmReader::seek(std::int64_t frame) { return sf_seek(file, frame, SEEK_SET) == frame; }

std::vector<std::uint8_t> PcmReader::readStored(std::size_t mostBytes) {
  const std::int64_t frameSize = channelCount * bits / 8;
  std::vector<std::uint8_t> bytes;
  std::vector<std::uint8_t> block(std::size_t(frameSize * 4096));  // in blocks: the header's length may be a lie
  while (!block.empty()) {
    auto count = sf_read_raw(file, block.data(), sf_count_t(block.size()));
    if (count <= 0) break;
    if (bytes.size() > mostBytes) return {};
    bytes.insert(bytes.end(), block.begin(), block.begin() + count / frameSize * frameSize);
  }
  return bytes;
}

}  // namespace kit
