// The decoders behind Image: one source a family of formats. They read bytes that may be damaged or made to harm, on
// any thread, and answer false (leaving `out` in any state) for what they cannot use.
#pragma once
#include <cstddef>
#include <cstdint>
#include <span>
#include <vector>

#include "engine/renderer/image/PixelFormat.h"

namespace engine {

struct DecodedImage {
  static constexpr int maxSide = 16384, maxLevels = 16;
  static constexpr std::size_t maxBytes = 256u << 20;  // a few bytes of header may ask for more than there is

  int width = 0, height = 0;
  PixelFormat format = PixelFormat::NONE;
  bool premultiplied = true;
  std::vector<std::uint8_t> data;
  std::vector<std::size_t> levelLengths;  // the levels lie in `data` one behind the other; empty for a plain image

  // Sets the size and the format and gives `data` zeroed room for one plain picture. False beyond the limits.
  bool allocate(std::int64_t newWidth, std::int64_t newHeight, PixelFormat newFormat);
};

using Bytes = std::span<const std::uint8_t>;

bool decodePng(Bytes bytes, DecodedImage& out);
bool decodeJpeg(Bytes bytes, DecodedImage& out);
bool decodeTiff(Bytes bytes, DecodedImage& out);
bool decodeWebp(Bytes bytes, DecodedImage& out);
bool decodeTga(Bytes bytes, DecodedImage& out);

// Containers of GPU formats, with their levels.
struct PvrOptions {
  bool gpuHasPvrtc, gpuHasBgra, gpuHasAnySize;  // the last one: sides that are no powers of two
  bool version2Premultiplied;
};
bool decodePvr(Bytes bytes, const PvrOptions& options, DecodedImage& out);
bool decodePkm(Bytes bytes, DecodedImage& out);
bool decodeDds(Bytes bytes, DecodedImage& out);
bool decodeKtx(Bytes bytes, DecodedImage& out);
bool isValidPKMHeader(Bytes bytes);
int getPKMWidth(Bytes bytes);  // 0 when the header is cut
int getPKMHeight(Bytes bytes);

void premultiply(std::span<std::uint8_t> rgba);
void turnUpsideDown(std::span<std::uint8_t> pixels, std::size_t rowLength);

}  // namespace engine
