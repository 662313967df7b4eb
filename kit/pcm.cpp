#include "kit/pcm.h"

#include <mpg123.h>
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
  if ((info.format & SF_FORMAT_TYPEMASK) == SF_FORMAT_MPEG && !reader->openMp3(path, info.frames)) return nullptr;
  reader->frameCount = std::max<std::int64_t>(info.frames, 0);
  const int kind = info.format & SF_FORMAT_SUBMASK;
  const bool little =
      (info.format & SF_FORMAT_TYPEMASK) == SF_FORMAT_WAV || (info.format & SF_FORMAT_TYPEMASK) == SF_FORMAT_WAVEX;
  if (little && (info.format & SF_FORMAT_ENDMASK) != SF_ENDIAN_BIG)
    reader->bits = kind == SF_FORMAT_PCM_U8 ? 8 : kind == SF_FORMAT_PCM_16 ? 16 : 0;
  return reader;
}

// Without a length in the file sf_read would stop at a guess from the first frame, often in the middle. This goes to
// the end.
bool PcmReader::openMp3(const std::string& path, std::int64_t& frames) {
  mp3 = mpg123_new(nullptr, nullptr);
  mpg123_param(mp3, MPG123_ADD_FLAGS, MPG123_QUIET, 0);
  mpg123_format_none(mp3);
  mpg123_format(mp3, sampleRate, channelCount, MPG123_ENC_FLOAT_32);
  if (mpg123_open(mp3, path.c_str()) || mpg123_getformat(mp3, nullptr, nullptr, nullptr)) return false;
  long silenceBefore = -1;  // which stands in the header beside the length
  mpg123_getstate(mp3, MPG123_ENC_DELAY, &silenceBefore, nullptr);
  frames = silenceBefore < 0 ? 0 : mpg123_length(mp3);
  return true;
}

void PcmReader::measure() {
  if (mp3 && frameCount == 0 && mpg123_scan(mp3) == MPG123_OK) frameCount = mpg123_length(mp3);
}

PcmReader::~PcmReader() {
  mpg123_delete(mp3);
  sf_close(file);
}

std::int64_t PcmReader::read(std::int16_t* samples, std::int64_t frames) {
  // Asked for whole numbers, the library neither scales the floats of a file nor clips what is too loud.
  floats.resize(std::size_t(frames * channelCount));
  std::int64_t count = 0;
  if (mp3) {
    std::size_t bytes = 0;
    mpg123_read(mp3, floats.data(), floats.size() * sizeof(float), &bytes);
    count = std::int64_t(bytes / sizeof(float)) / channelCount;
    if (count == 0) frameCount = mpg123_length(mp3);
  } else {
    count = std::max<std::int64_t>(sf_readf_float(file, floats.data(), frames), 0);
  }
  std::transform(floats.begin(), floats.begin() + count * channelCount, samples, [](float sample) {
    return std::int16_t(std::isnan(sample) ? 0 : std::clamp(sample * 32768, -32768.f, 32767.f));
  });
  return count;
}

bool PcmReader::seek(std::int64_t frame) {
  return (mp3 ? mpg123_seek(mp3, frame, SEEK_SET) : sf_seek(file, frame, SEEK_SET)) == frame;
}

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
