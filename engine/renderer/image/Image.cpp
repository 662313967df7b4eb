/*
 * Turns image files, raw pixels or the bound frame buffer into pixels in memory, and saves them as
 * PNG or JPEG. A file's name becomes a full path, then bytes, which are unwrapped if need be;
 * detect tells their kind and decode hands them to the decoder for it. That fills a DecodedImage,
 * whose contents move into the image only when decoding has worked. Frame buffers go through
 * initWithRawData.
 */
#include "engine/renderer/image/Image.h"

#include <algorithm>
#include <cstring>
#include <new>

#include "engine/director/Configuration.h"
#include "engine/foundation/base/Data.h"
#include "engine/foundation/base/log.h"
#include "engine/foundation/base/tellMistake.h"
#include "engine/foundation/text/ZipUtils.h"
#include "engine/platform/files/FileUtils.h"
#include "engine/renderer/gl/gl.h"
#include "engine/renderer/image/decoders.h"
#include "kit/imagefile.h"

namespace engine {

// One setting for the whole program, read while a PVR file is decoded. It has to be set before
// loading, as images already made keep what they got.
static bool pvrImagesArePremultiplied = false;

Image::Image() = default;
Image::~Image() = default;

// ---- What decoders share ----

bool DecodedImage::allocate(std::int64_t newWidth, std::int64_t newHeight, PixelFormat newFormat) {
  // The sides are bounded before they are multiplied, so that a huge size from a header cannot
  // overflow the product.
  if (newWidth < 1 || newHeight < 1 || newWidth > maxSide || newHeight > maxSide) return false;
  std::size_t length = std::size_t(newWidth * newHeight) * std::size_t(pixelFormatInfo(newFormat)->bitsPerPixel) / 8;
  if (length > maxBytes) return false;
  // Too little memory is an ordinary failure here. Sides and format are set only once the pixels
  // have their room.
  try {
    data.assign(length, 0);
  } catch (const std::bad_alloc&) {
    return false;
  }
  width = int(newWidth);
  height = int(newHeight);
  format = newFormat;
  return true;
}

void premultiply(std::span<std::uint8_t> rgba) {
  for (std::size_t i = 0; i + 3 < rgba.size(); i += 4) {
    // alpha + 1 lets a shift take the place of a division by 255: alpha 255 leaves a colour as it
    // is, alpha 0 gives 0, and 200 at alpha 127 becomes 200 * 128 >> 8 = 100.
    unsigned alpha = rgba[i + 3] + 1u;
    for (std::size_t channel = 0; channel < 3; ++channel)
      rgba[i + channel] = std::uint8_t(rgba[i + channel] * alpha >> 8);
  }
}

void turnUpsideDown(std::span<std::uint8_t> pixels, std::size_t rowLength) {
  const auto row = std::ptrdiff_t(rowLength);
  // Swaps rows from both ends inward; the middle one of an odd number stays. The length must be a
  // whole number of rows.
  for (auto first = pixels.begin(), last = pixels.end(); last - first > row; first += row, last -= row)
    std::swap_ranges(first, first + row, last - row);
}

// ---- Reading ----

static bool startsWith(Bytes bytes, std::size_t offset, std::string_view text) {
  return bytes.size() >= offset + text.size() && !std::memcmp(bytes.data() + offset, text.data(), text.size());
}

static Image::Format detect(Bytes bytes) {
  using namespace std::string_view_literals;
  if (startsWith(bytes, 0, "\x89PNG\r\n\x1A\n"sv)) return Image::Format::PNG;
  if (startsWith(bytes, 0, "\xFF\xD8"sv) && bytes.size() >= 5) return Image::Format::JPG;
  // The sv literals keep the zero bytes inside these marks, where a plain C string would end.
  if (startsWith(bytes, 0, "II*\0"sv) || startsWith(bytes, 0, "MM\0*"sv)) return Image::Format::TIFF;
  if (startsWith(bytes, 0, "RIFF"sv) && startsWith(bytes, 8, "WEBP"sv)) return Image::Format::WEBP;
  if (bytes.size() >= 52 && (startsWith(bytes, 44, "PVR!"sv) || startsWith(bytes, 0, "PVR\x03"sv)))
    return Image::Format::PVR;
  if (isValidPKMHeader(bytes)) return Image::Format::ETC;
  if (startsWith(bytes, 0, "DDS"sv)) return Image::Format::S3TC;
  if (startsWith(bytes, 1, "KTX"sv)) return Image::Format::ATITC;
  return Image::Format::UNKNOWN;
}

static bool decode(Image::Format type, Bytes bytes, DecodedImage& out) {
  switch (type) {
    case Image::Format::PNG:
      return decodePng(bytes, out);
    case Image::Format::JPG:
      return decodeJpeg(bytes, out);
    case Image::Format::TIFF:
      return decodeTiff(bytes, out);
    case Image::Format::WEBP:
      return decodeWebp(bytes, out);
    case Image::Format::PVR: {
      // What the GPU can do decides whether PVR data are kept, decoded or refused; the other kinds
      // are decoded without asking.
      auto* gpu = Configuration::getInstance();
      return decodePvr(
          bytes, {gpu->supportsPVRTC(), gpu->supportsBGRA8888(), gpu->supportsNPOT(), pvrImagesArePremultiplied}, out);
    }
    case Image::Format::ETC:
      return decodePkm(bytes, out);
    case Image::Format::S3TC:
      return decodeDds(bytes, out);
    case Image::Format::ATITC:
      return decodeKtx(bytes, out);
    default:
      return decodeTga(bytes, out);  // TGA files begin with nothing that would tell them
  }
}

bool Image::initWithImageFile(const std::string& path) {
  std::string fullPath = FileUtils::getInstance()->fullPathForFilename(path);
  if (!fullPath.empty() && initWithImageFileAtFullPath(fullPath)) return true;
  tellMistake("Image: cannot read " + path);
  return false;
}

bool Image::initWithImageFileAtFullPath(const std::string& fullPath) {
  // Kept even if reading fails. `file` below owns the bytes and has to live until they are
  // decoded.
  filePath = fullPath;
  Data file = FileUtils::getInstance()->getDataFromFile(fullPath);
  return initWithImageData(file.getBytes(), file.getSize());
}

bool Image::initWithImageData(const unsigned char* bytes, std::ptrdiff_t length) {
  if (!bytes || length <= 0) return false;
  Bytes content(bytes, std::size_t(length));
  // Declared outside the branch because `content` points into it until decoding is done. One
  // wrapping is taken off, not several.
  Data unwrapped;
  bool ccz = ZipUtils::isCCZData(content);
  if (ccz || ZipUtils::isGZipData(content)) {
    unwrapped = ccz ? ZipUtils::inflateCCZData(content) : ZipUtils::inflateMemory(content);
    if (unwrapped.isNull()) return false;
    content = unwrapped.span();
  }
  fileType = detect(content);
  DecodedImage decoded;
  if (!decode(fileType, content, decoded)) return false;
  // An image decoded from a file must not stay UNKNOWN, because saveToFile takes that for pixels
  // from a frame buffer.
  if (fileType == Format::UNKNOWN) fileType = Format::TGA;

  data = std::move(decoded.data);
  width = decoded.width;
  height = decoded.height;
  renderFormat = decoded.format;
  premultipliedAlpha = decoded.premultiplied;
  mipmaps.clear();
  // Taken after the move, so that the levels point into the image's own data. They lie end to end:
  // lengths 64 and 16 give offsets 0 and 64.
  const unsigned char* level = data.data();
  for (std::size_t levelLength : decoded.levelLengths) {
    mipmaps.push_back({level, std::ptrdiff_t(levelLength)});
    level += levelLength;
  }
  return true;
}

bool Image::initWithRawData(const unsigned char* bytes, std::ptrdiff_t length, int newWidth, int newHeight, int,
                            bool premultiplied) {
  // Lends its size checks and its buffer. Bytes beyond the picture are ignored, and the image's
  // own members change only after the last check.
  DecodedImage room;
  if (!bytes || !room.allocate(newWidth, newHeight, PixelFormat::RGBA8888)) return false;
  if (length < std::ptrdiff_t(room.data.size())) return false;
  std::memcpy(room.data.data(), bytes, room.data.size());
  data = std::move(room.data);
  width = newWidth;
  height = newHeight;
  renderFormat = PixelFormat::RGBA8888;
  premultipliedAlpha = premultiplied;
  mipmaps.clear();
  return true;
}

bool Image::initWithFrameBuffer(int newWidth, int newHeight, bool flip) {
  if (newWidth < 1 || newHeight < 1) return false;
  const std::size_t rowLength = std::size_t(newWidth) * 4;
  std::vector<std::uint8_t> pixels(rowLength * std::size_t(newHeight));
  // Rows are to follow each other without padding. This call and the next need a current GL
  // context on the calling thread.
  glPixelStorei(GL_PACK_ALIGNMENT, 1);
  glReadPixels(0, 0, newWidth, newHeight, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
  if (flip) turnUpsideDown(pixels, rowLength);
  return initWithRawData(pixels.data(), std::ptrdiff_t(pixels.size()), newWidth, newHeight);
}

// ---- Format ----

int Image::getBitPerPixel() const {
  // Null for a format that textures do not know, hence the check here and in the two methods
  // below.
  auto* info = pixelFormatInfo(renderFormat);
  return info ? info->bitsPerPixel : 0;
}

bool Image::hasAlpha() const {
  auto* info = pixelFormatInfo(renderFormat);
  return info && info->alpha;
}

bool Image::isCompressed() const {
  auto* info = pixelFormatInfo(renderFormat);
  return info && info->compressed;
}

void Image::setPVRImagesHavePremultipliedAlpha(bool premultiplied) { pvrImagesArePremultiplied = premultiplied; }

// ---- Writing ----

static void divideByAlpha(std::vector<std::uint8_t>& rgba) {
  // Rounds, and stops at 255: 100 at alpha 128 gives (25500 + 64) / 128 = 199, while 200 at alpha
  // 100 would give 510. Pixels with alpha 0 are left alone, as nothing can be divided by it.
  for (std::size_t i = 0; i + 3 < rgba.size(); i += 4)
    if (unsigned alpha = rgba[i + 3])
      for (std::size_t channel = 0; channel < 3; ++channel)
        rgba[i + channel] = std::uint8_t(std::min((rgba[i + channel] * 255 + alpha / 2) / alpha, 255u));
}

bool Image::saveToFile(const std::string& path, bool toRGB) const {
  std::string lower = path;
  // The parameter is unsigned because tolower is undefined for negative values other than EOF.
  std::transform(lower.begin(), lower.end(), lower.begin(), [](unsigned char c) { return std::tolower(c); });
  bool png = lower.find(".png") != std::string::npos;
  bool alpha = png && !toRGB && hasAlpha();

  PixelFormat wanted = alpha ? PixelFormat::RGBA8888 : PixelFormat::RGB888;
  // A copy, since dividing by alpha changes it and the image is const here. It is left empty when
  // the conversion does not reach the wanted format, and then nothing is written.
  std::vector<std::uint8_t> pixels;
  if (renderFormat == wanted)
    pixels = data;
  else if (convertPixels(data, renderFormat, wanted, pixels) != wanted)
    pixels.clear();
  // Raw data comes from frame buffers, whose colours are multiplied by alpha whatever the caller said of them.
  if (alpha && (premultipliedAlpha || fileType == Format::UNKNOWN)) divideByAlpha(pixels);

  // A relative path would lead into the folder that the game was started from.
  bool written = path.starts_with('/') && !pixels.empty() &&
                 (png ? kit::writePng(path, pixels.data(), width, height, alpha ? 4 : 3)
                      : kit::writeJpeg(path, pixels.data(), width, height, 3, 100));
  if (!written) log("Image: cannot save %s", path.c_str());
  return written;
}

}  // namespace engine
