// The pixel formats of images and textures, with one table of what OpenGL and the decoders need to know of each.
// Scripts and files use the numbers, so they never change.
#pragma once
#include <cstddef>
#include <cstdint>
#include <span>
#include <vector>

namespace engine {

enum class PixelFormat : int {
  NONE = -1,
  AUTO = 0,  // as the image has it
  BGRA8888,
  RGBA8888,
  RGB888,
  RGB565,
  A8,    // alpha alone
  I8,    // brightness alone
  AI88,  // brightness and alpha
  RGBA4444,
  RGB5A1,
  PVRTC4,
  PVRTC4A,
  PVRTC2,
  PVRTC2A,
  ETC,  // images may have this format or one of those below, but no texture can be made of them
  S3TC_DXT1,
  S3TC_DXT3,
  S3TC_DXT5,
  ATC_RGB,
  ATC_EXPLICIT_ALPHA,
  ATC_INTERPOLATED_ALPHA,
};

struct PixelFormatInfo {
  PixelFormat format;
  std::uint32_t internalFormat, glFormat, glType;
  int bitsPerPixel;
  bool compressed, alpha;
  const char* text;  // null where the format has no public name
};
const PixelFormatInfo* pixelFormatInfo(PixelFormat format);  // null without a row
std::span<const PixelFormatInfo> pixelFormatTable();

// One level of a texture: its bytes belong to someone else.
struct MipmapInfo {
  const unsigned char* address = nullptr;
  std::ptrdiff_t length = 0;
};

// Converts whole pixels into `out` and answers the format they have now. Where no conversion exists (from compressed
// and 16-bit formats, or between some pairs) `out` stays empty and the answer is `from`: use the data as it is.
PixelFormat convertPixels(std::span<const std::uint8_t> data, PixelFormat from, PixelFormat to,
                          std::vector<std::uint8_t>& out);

}  // namespace engine
