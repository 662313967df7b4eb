/*
 * Decodes WebP bytes to RGBA8888: the size in the header makes the room, the library writes
 * straight into it, and pictures with alpha are premultiplied last.
 */
#include <webp/decode.h>

#include "engine/renderer/image/decoders.h"

namespace engine {

bool decodeWebp(Bytes bytes, DecodedImage& out) {
  WebPBitstreamFeatures features;
  if (WebPGetFeatures(bytes.data(), bytes.size(), &features) != VP8_STATUS_OK) return false;
  if (!out.allocate(features.width, features.height, PixelFormat::RGBA8888)) return false;
  if (!WebPDecodeRGBAInto(bytes.data(), bytes.size(), out.data.data(), out.data.size(), out.width * 4)) return false;
  if (features.has_alpha) premultiply(out.data);
  return true;
}

}  // namespace engine
