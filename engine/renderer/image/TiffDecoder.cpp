/*
 * Decodes a TIFF from memory to RGBA8888 with the top row first. The library reads through
 * callbacks that share a TiffFile, the bytes and a position in them, which lives on the stack of
 * decodeTiff until the file is closed. Its messages are swallowed, so a failure shows only in the
 * answer.
 */
#include <tiffio.h>

#include <algorithm>
#include <bit>
#include <cstring>

#include "engine/renderer/image/decoders.h"

namespace engine {

struct TiffFile {
  Bytes bytes;
  std::uint64_t at = 0;
};

static tmsize_t readTiff(thandle_t handle, void* to, tmsize_t count) {
  auto& file = *static_cast<TiffFile*>(handle);
  // A seek may have set the position beyond the end; that reads as nothing.
  if (count <= 0 || file.at >= file.bytes.size()) return 0;
  std::size_t read = std::min(std::size_t(count), file.bytes.size() - std::size_t(file.at));
  std::memcpy(to, file.bytes.data() + file.at, read);
  file.at += read;
  return tmsize_t(read);
}

static toff_t seekTiff(thandle_t handle, toff_t offset, int origin) {
  auto& file = *static_cast<TiffFile*>(handle);
  // Offsets are unsigned, but a negative one wraps round to the right place: 100 plus -4 gives 96.
  std::uint64_t base = origin == SEEK_CUR ? file.at : origin == SEEK_END ? file.bytes.size() : 0;
  return file.at = base + offset;
}

// The answer 1 tells the library that the message is dealt with, so its global handlers stay
// quiet.
static int silent(TIFF*, void*, const char*, const char*, va_list) { return 1; }

// The library multiplies colours by a straight alpha, but not grey that lies side by side with it.
static bool leavesAlphaStraight(TIFF* tiff) {
  // A file without this tag counts as RGB, and the answer is then false.
  std::uint16_t colors = PHOTOMETRIC_RGB, planes = 0, extraCount = 0, *extras = nullptr;
  TIFFGetField(tiff, TIFFTAG_PHOTOMETRIC, &colors);
  TIFFGetFieldDefaulted(tiff, TIFFTAG_PLANARCONFIG, &planes);
  TIFFGetField(tiff, TIFFTAG_EXTRASAMPLES, &extraCount, &extras);
  return (colors == PHOTOMETRIC_MINISBLACK || colors == PHOTOMETRIC_MINISWHITE) && planes == PLANARCONFIG_CONTIG &&
         extraCount > 0 && extras[0] == EXTRASAMPLE_UNASSALPHA;
}

bool decodeTiff(Bytes bytes, DecodedImage& out) {
  TiffFile file{bytes};
  TIFFOpenOptions* options = TIFFOpenOptionsAlloc();
  if (!options) return false;
  TIFFOpenOptionsSetMaxSingleMemAlloc(options, tmsize_t(DecodedImage::maxBytes));
  TIFFOpenOptionsSetErrorHandlerExtR(options, silent, nullptr);
  TIFFOpenOptionsSetWarningHandlerExtR(options, silent, nullptr);
  TIFF* tiff = TIFFClientOpenExt(
      "file.tif", "rm", &file, readTiff, [](thandle_t, void*, tmsize_t) -> tmsize_t { return 0; }, seekTiff,
      [](thandle_t) { return 0; },
      [](thandle_t handle) -> toff_t { return static_cast<TiffFile*>(handle)->bytes.size(); }, nullptr, nullptr,
      options);
  TIFFOpenOptionsFree(options);
  if (!tiff) return false;

  std::uint32_t width = 0, height = 0;
  TIFFGetField(tiff, TIFFTAG_IMAGEWIDTH, &width);
  TIFFGetField(tiff, TIFFTAG_IMAGELENGTH, &height);
  // The library packs a pixel into a word with red lowest: the bytes R, G, B, A on a little-endian machine.
  static_assert(std::endian::native == std::endian::little);
  // The order matters: the library writes width * height words, so there must be room first.
  bool read = out.allocate(width, height, PixelFormat::RGBA8888) &&
              TIFFReadRGBAImageOriented(tiff, width, height, reinterpret_cast<std::uint32_t*>(out.data.data()),
                                        ORIENTATION_TOPLEFT, 1);  // 1: a damaged strip ends it
  // Asks for tags, so it has to run before TIFFClose.
  if (read && leavesAlphaStraight(tiff)) premultiply(out.data);
  TIFFClose(tiff);
  return read;
}

}  // namespace engine
