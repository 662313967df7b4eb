/*
 * Reads TGA pictures, plain or packed in runs, from bytes or a file. tgaLoadFromMemory checks the
 * header against the limits and the bytes left before it allocates, then unpacks, puts red first
 * and brings the rows into bottom-first order. decodeTga builds on it and accepts only the depths
 * that match a PixelFormat.
 */
#include "engine/renderer/image/Tga.h"

#include <algorithm>
#include <cstring>

#include "engine/foundation/base/ByteReader.h"
#include "engine/foundation/base/Data.h"
#include "engine/platform/files/FileUtils.h"
#include "engine/renderer/image/decoders.h"

namespace engine {

// A packet is a count and either one pixel for all of them or a pixel for each. One may go on in the next row.
static bool readRuns(ByteReader& reader, std::size_t pixelLength, std::vector<std::uint8_t>& pixels) {
  for (std::size_t at = 0; at < pixels.size();) {
    unsigned packet = reader.u8();
    // The low 7 bits are the count less one: packet 0x82 with 3-byte pixels is a run of 3 pixels,
    // 2 * 3 + 3 = 9 bytes. The minimum cuts a packet that would go beyond the picture.
    std::size_t room = std::min((packet & 127) * pixelLength + pixelLength, pixels.size() - at);
    bool run = packet & 128;
    auto source = reader.take(run ? pixelLength : room);
    // Must come before the copying, which advances by source.size() and would never end with an
    // empty source.
    if (!reader.ok()) return false;
    // A run repeats its one pixel; other packets are copied whole in a single turn.
    for (std::size_t end = at + room; at < end; at += source.size())
      std::memcpy(pixels.data() + at, source.data(), source.size());
  }
  return true;
}

std::optional<TGAImage> tgaLoadFromMemory(std::span<const std::uint8_t> bytes) {
  ByteReader reader(bytes);
  TGAImage image;
  std::size_t idLength = reader.u8();
  bool hasColorMap = reader.u8() == 1;
  image.imageType = reader.u8();
  reader.skip(2);
  std::size_t colorMapLength = reader.u16(), colorMapDepth = reader.u8();
  reader.skip(4);
  image.width = reader.u16();
  image.height = reader.u16();
  image.pixelDepth = reader.u8();
  unsigned descriptor = reader.u8();
  image.alphaBits = descriptor & 15;
  // The id and the colour map lie between header and pixels. Map entries take whole bytes: 15 bits
  // count as 2.
  reader.skip(idLength + (hasColorMap ? colorMapLength * ((colorMapDepth + 7) / 8) : 0));

  bool runs = image.imageType == 10;
  if (!reader.ok() || (image.imageType != 2 && image.imageType != 3 && !runs)) return std::nullopt;
  std::size_t pixelLength = std::size_t(image.pixelDepth) / 8;
  std::size_t length = std::size_t(image.width) * std::size_t(image.height) * pixelLength;
  // Depths below 8 bits give a length of 0 and end here, before the division by pixelLength.
  if (!length || image.width > DecodedImage::maxSide || image.height > DecodedImage::maxSide) return std::nullopt;
  // The longest packet makes 128 pixels of 1 + pixelLength bytes: what cannot suffice allocates nothing.
  std::size_t needed = runs ? length / (128 * pixelLength) * (1 + pixelLength) : length;
  if (length > DecodedImage::maxBytes || needed > reader.left()) return std::nullopt;

  if (runs) {
    image.pixels.resize(length);
    if (!readRuns(reader, pixelLength, image.pixels)) return std::nullopt;
  } else {
    auto source = reader.take(length);
    image.pixels.assign(source.begin(), source.end());
  }
  // The file stores blue first; 16-bit pixels keep their order, as red is already in the higher
  // bits.
  if (pixelLength >= 3)
    for (std::size_t i = 0; i < length; i += pixelLength) std::swap(image.pixels[i], image.pixels[i + 2]);

  bool topFirst = descriptor & 32;
  if (topFirst) turnUpsideDown(image.pixels, length / std::size_t(image.height));
  return image;
}

// The picture gets its own copy of the pixels, so nothing refers to the file's data afterwards.
std::optional<TGAImage> tgaLoad(const std::string& path) {
  return tgaLoadFromMemory(FileUtils::getInstance()->getDataFromFile(path).span());
}

// The file has alpha in the highest bit, textures in the lowest; without alpha bits that bit says nothing.
static void toRGB5A1(std::vector<std::uint8_t>& pixels, bool hasAlpha) {
  for (std::size_t i = 0; i + 1 < pixels.size(); i += 2) {
    unsigned file = pixels[i] | pixels[i + 1] << 8;
    // Opaque red, 0xFC00 in the file, becomes 0x1F800; the cast drops the top bit, and the old
    // alpha bit goes lowest: 0xF801.
    auto word = std::uint16_t(file << 1 | (hasAlpha ? file >> 15 : 1));
    std::memcpy(pixels.data() + i, &word, 2);
  }
}

bool decodeTga(Bytes bytes, DecodedImage& out) {
  auto image = tgaLoadFromMemory(bytes);
  if (!image) return false;
  bool grey = image->imageType == 3;
  switch (image->pixelDepth) {
    case 8:
      out.format = PixelFormat::I8;
      break;
    case 16:
      out.format = PixelFormat::RGB5A1;
      break;
    case 24:
      out.format = PixelFormat::RGB888;
      break;
    case 32:
      out.format = PixelFormat::RGBA8888;
      break;
    default:
      return false;
  }
  // Grey must have 8 bits and colour must not.
  if (grey != (image->pixelDepth == 8)) return false;
  out.width = image->width;
  out.height = image->height;
  out.data = std::move(image->pixels);
  if (out.format == PixelFormat::RGB5A1) toRGB5A1(out.data, image->alphaBits);
  out.premultiplied = false;
  return true;
}

}  // namespace engine
