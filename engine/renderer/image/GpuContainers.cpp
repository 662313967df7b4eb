// Files made for the GPU: a header, then levels of falling size. What this machine's textures cannot be made of is
// decoded to plain pixels.
#include <algorithm>
#include <bit>
#include <cstring>
#include <functional>
#include <string_view>

#include "engine/foundation/base/ByteReader.h"
#include "engine/renderer/image/blocks.h"
#include "engine/renderer/image/decoders.h"

namespace engine {

// What a container's header says and how its levels are to be read: the functions for each
// container fill it in and readLevels acts on it. Sizes have 64 bits so that a 32-bit header field
// stays positive until it has been checked.
struct Levels {
  std::int64_t width = 0, height = 0;
  std::int64_t count = 1;  // wholeFile: as many as there are bytes for
  static constexpr std::int64_t wholeFile = -1;
  std::size_t before = 0;  // bytes ahead of each level

  PixelFormat format = PixelFormat::NONE;                                  // of the result
  std::function<std::size_t(int width, int height)> sourceLength = {};     // of one level
  std::function<void(Bytes, std::uint8_t* pixels, int, int)> decode = {};  // empty: the bytes are kept as they are
};

// Rounds up, since a block that is only partly used is stored whole: 5 x 1 pixels take 2 blocks.
static std::size_t blocksOf4(int width, int height) {
  return std::size_t((width + 3) / 4) * std::size_t((height + 3) / 4);
}

// Walks from the largest level down, appending the pixels to out.data and their length to
// out.levelLengths. The format must be one that pixelFormatInfo knows. After false, `out` may
// already hold some levels, so callers go by the result.
static bool readLevels(ByteReader& reader, const Levels& levels, DecodedImage& out) {
  if (!reader.ok() || levels.width < 1 || levels.height < 1 || levels.width > DecodedImage::maxSide ||
      levels.height > DecodedImage::maxSide || levels.count > DecodedImage::maxLevels)
    return false;
  out.width = int(levels.width);
  out.height = int(levels.height);
  out.format = levels.format;
  auto pixelBits = std::size_t(pixelFormatInfo(levels.format)->bitsPerPixel);
  // A header that says 0 levels still has its one picture read. wholeFile is -1 and counts down
  // from there, so it does not meet the stop at 0.
  std::int64_t count = levels.count ? levels.count : 1;
  // Sides halve, rounded down, but stay at least 1: 8 x 2, 4 x 1, 2 x 1, 1 x 1. There the chain
  // ends, even if the header promises more.
  for (int width = out.width, height = out.height;; width = std::max(width / 2, 1), height = std::max(height / 2, 1)) {
    reader.skip(levels.before);
    // More than half of a level must be there: of 32 bytes, 17 will do and 16 will not. Too short
    // a level fails the picture, except with wholeFile, where it just ends the chain if a level
    // came before it.
    std::size_t needed = levels.sourceLength(width, height), there = std::min(needed, reader.left());
    std::size_t length = levels.decode ? std::size_t(width) * std::size_t(height) * pixelBits / 8 : needed;
    // A file may lack its last bytes; one that lacks more promises too much.
    if (there <= needed / 2) return levels.count == Levels::wholeFile && !out.levelLengths.empty();
    if (out.data.size() + length > DecodedImage::maxBytes) return false;
    // A level usually has a quarter of the pixels of the one before, so a chain comes to about 4/3
    // of its first level. Half as much again saves moving the data as it grows.
    if (out.data.empty() && count != 1) out.data.reserve(length + length / 2);

    Bytes source = reader.take(there);
    // An offset, not a pointer, because resize may move the buffer. The new bytes are zeros, and
    // stay so where a level that is kept as it is lacks its end.
    std::size_t start = out.data.size();
    out.data.resize(start + length);
    if (levels.decode)
      levels.decode(source, out.data.data() + start, width, height);
    else
      std::memcpy(out.data.data() + start, source.data(), there);
    out.levelLengths.push_back(length);

    if (--count == 0 || (width == 1 && height == 1)) return true;
    if (levels.count == Levels::wholeFile && !reader.left()) return true;
  }
}

// ---- PVR ----

struct PvrFormat {
  std::uint64_t code;
  PixelFormat format;
};
static constexpr PvrFormat version2Formats[] = {
    {0x1A, PixelFormat::BGRA8888}, {0x12, PixelFormat::RGBA8888}, {0x10, PixelFormat::RGBA4444},
    {0x11, PixelFormat::RGB5A1},   {0x13, PixelFormat::RGB565},   {0x15, PixelFormat::RGB888},
    {0x1B, PixelFormat::A8},       {0x16, PixelFormat::I8},       {0x17, PixelFormat::AI88},
    {0x18, PixelFormat::PVRTC2A},  {0x19, PixelFormat::PVRTC4A},
};
// Plain formats spell their channels, with the bits of each.
static constexpr PvrFormat version3Formats[] = {
    {0x0808080861726762, PixelFormat::BGRA8888},
    {0x0808080861626772, PixelFormat::RGBA8888},
    {0x0404040461626772, PixelFormat::RGBA4444},
    {0x0105050561626772, PixelFormat::RGB5A1},
    {0x0005060500626772, PixelFormat::RGB565},
    {0x0008080800626772, PixelFormat::RGB888},
    {0x0000000800000061, PixelFormat::A8},
    {0x000000080000006C, PixelFormat::I8},
    {0x000008080000616C, PixelFormat::AI88},
    {0, PixelFormat::PVRTC2},
    {1, PixelFormat::PVRTC2A},
    {2, PixelFormat::PVRTC4},
    {3, PixelFormat::PVRTC4A},
    {6, PixelFormat::ETC},
};

// NONE for an unknown code; readPvrLevels refuses that before the format's details are looked up.
static PixelFormat findFormat(std::span<const PvrFormat> formats, std::uint64_t code) {
  for (auto& row : formats)
    if (row.code == code) return row.format;
  return PixelFormat::NONE;
}

static bool isPowerOfTwo(std::int64_t side) { return std::has_single_bit(std::uint64_t(side)); }

// Leaves pixel size and stride to decodeETC1's defaults, which have to agree with the RGB888 that
// is set as the result wherever this decoder is used.
static void decodeEtc1Level(Bytes source, std::uint8_t* pixels, int width, int height) {
  decodeETC1(source, pixels, width, height);
}

// Completes its own copy of `levels` with what follows from the format. ETC is decoded whatever
// the GPU can do, PVRTC when the GPU lacks it, and plain formats are kept as they are.
static bool readPvrLevels(ByteReader& reader, PixelFormat format, const PvrOptions& options, Levels levels,
                          DecodedImage& out) {
  levels.format = format;
  switch (format) {
    case PixelFormat::NONE:
      return false;
    case PixelFormat::BGRA8888:
      // Refused, not converted, when the GPU lacks it.
      if (!options.gpuHasBgra) return false;
      break;
    case PixelFormat::ETC:
      levels.format = PixelFormat::RGB888;
      levels.sourceLength = [](int width, int height) { return blocksOf4(width, height) * 8; };
      levels.decode = decodeEtc1Level;
      return readLevels(reader, levels, out);
    case PixelFormat::PVRTC2:
    case PixelFormat::PVRTC2A:
    case PixelFormat::PVRTC4:
    case PixelFormat::PVRTC4A: {
      bool twoBits = pixelFormatInfo(format)->bitsPerPixel == 2;
      if (!isPowerOfTwo(levels.width) || !isPowerOfTwo(levels.height)) return false;  // the format knows no others
      // A block has 8 bytes and covers 8 x 4 or 4 x 4 pixels, with at least 2 blocks each way: 4 x
      // 4 pixels take 2 * 2 * 8 = 32 bytes in either kind.
      levels.sourceLength = [twoBits](int width, int height) {
        return std::size_t(std::max(width / (twoBits ? 8 : 4), 2)) * std::size_t(std::max(height / 4, 2)) * 8;
      };
      if (!options.gpuHasPvrtc) {
        levels.format = PixelFormat::RGBA8888;
        levels.decode = [twoBits](Bytes source, std::uint8_t* pixels, int width, int height) {
          decodePVRTC(source, pixels, width, height, twoBits);
        };
      }
      return readLevels(reader, levels, out);
    }
    default:
      break;
  }
  levels.sourceLength = [format](int width, int height) {
    return std::size_t(width) * std::size_t(height) * std::size_t(pixelFormatInfo(format)->bitsPerPixel) / 8;
  };
  return readLevels(reader, levels, out);
}

static bool decodePvr2(Bytes bytes, const PvrOptions& options, DecodedImage& out) {
  ByteReader reader(bytes);
  reader.skip(4);
  Levels levels;
  levels.height = reader.u32();
  levels.width = reader.u32();
  levels.count = Levels::wholeFile;
  reader.skip(4);
  std::uint32_t code = reader.u32() & 255;
  std::size_t dataLength = reader.u32();
  reader.seek(52);
  if (!reader.ok() || (!options.gpuHasAnySize && (!isPowerOfTwo(levels.width) || !isPowerOfTwo(levels.height))))
    return false;
  out.premultiplied = options.version2Premultiplied;
  // A reader of its own ends where the header says the data end, so that wholeFile does not take
  // bytes behind them for further levels. The header may promise more than there is, hence the
  // min.
  ByteReader data(reader.take(std::min(dataLength, reader.left())));
  return readPvrLevels(data, findFormat(version2Formats, code), options, levels, out);
}

static bool decodePvr3(Bytes bytes, const PvrOptions& options, DecodedImage& out) {
  ByteReader reader(bytes);
  reader.skip(4);
  if (reader.u32() & 2) out.premultiplied = true;
  auto code = reader.read<std::uint64_t>();
  reader.skip(8);
  Levels levels;
  levels.height = reader.u32();
  levels.width = reader.u32();
  reader.skip(12);
  levels.count = reader.u32();
  reader.skip(reader.u32());  // metadata
  return readPvrLevels(reader, findFormat(version3Formats, code), options, levels, out);
}

// Version 2 has its mark at byte 44 of a 52-byte header. Anything else goes to decodePvr3, which
// skips its first four bytes unread; detect in Image.cpp has compared them before.
bool decodePvr(Bytes bytes, const PvrOptions& options, DecodedImage& out) {
  bool version2 = bytes.size() >= 52 && !std::memcmp(bytes.data() + 44, "PVR!", 4);
  return version2 ? decodePvr2(bytes, options, out) : decodePvr3(bytes, options, out);
}

// ---- PKM: one picture in ETC1 ----

static int pkmField(Bytes bytes, std::size_t offset) {
  ByteReader reader(bytes, std::endian::big);
  reader.skip(offset);
  return reader.u16();
}

bool isValidPKMHeader(Bytes bytes) {
  ByteReader reader(bytes, std::endian::big);
  if (reader.text(6) != "PKM 10" || reader.u16() != 0) return false;
  // The padded sides may exceed the real ones by 0 to 3, as when 6 x 5 pixels are stored as 8 x 8.
  int paddedWidth = reader.u16(), paddedHeight = reader.u16(), width = reader.u16(), height = reader.u16();
  return reader.ok() && paddedWidth >= width && paddedWidth - width < 4 && paddedHeight >= height &&
         paddedHeight - height < 4;
}

// The real width lies behind the text, the zero and the two padded sides: 6 + 2 + 4 = 12. The
// header is not checked here; that is left to isValidPKMHeader, which has to come first.
int getPKMWidth(Bytes bytes) { return pkmField(bytes, 12); }
int getPKMHeight(Bytes bytes) { return pkmField(bytes, 14); }

bool decodePkm(Bytes bytes, DecodedImage& out) {
  ByteReader reader(bytes, std::endian::big);
  reader.skip(16);
  Levels levels{.format = PixelFormat::RGB888,
                .sourceLength = [](int width, int height) { return blocksOf4(width, height) * 8; },
                .decode = decodeEtc1Level};
  levels.width = getPKMWidth(bytes);
  levels.height = getPKMHeight(bytes);
  bool read = readLevels(reader, levels, out);
  out.levelLengths.clear();  // a plain picture
  return read;
}

// ---- DDS with S3TC, KTX with ATITC ----

using DecodeBlocks = void (*)(Bytes, std::uint8_t*, int, int, BlockAlpha);

// Decodes to RGBA8888 without asking what the GPU can do. An alpha word doubles a block's 8 bytes:
// 8 x 8 pixels are 4 blocks, so 32 or 64 bytes.
static bool readColorBlocks(ByteReader& reader, Levels levels, DecodeBlocks decode, BlockAlpha alpha,
                            DecodedImage& out) {
  levels.format = PixelFormat::RGBA8888;
  levels.sourceLength = [alpha](int width, int height) {
    return blocksOf4(width, height) * (alpha == BlockAlpha::NONE ? 8 : 16);
  };
  levels.decode = [decode, alpha](Bytes source, std::uint8_t* pixels, int width, int height) {
    decode(source, pixels, width, height, alpha);
  };
  return readLevels(reader, levels, out);
}

bool decodeDds(Bytes bytes, DecodedImage& out) {
  ByteReader reader(bytes);
  Levels levels;
  // The seeks go to fixed places in a header of 128 bytes, after which the first level starts.
  reader.seek(12);
  levels.height = reader.u32();
  levels.width = reader.u32();
  reader.seek(28);
  levels.count = reader.u32();
  reader.seek(84);
  std::string code = reader.text(4);
  reader.seek(128);
  if (code == "DXT1") return readColorBlocks(reader, levels, decodeS3TC, BlockAlpha::NONE, out);
  if (code == "DXT3") return readColorBlocks(reader, levels, decodeS3TC, BlockAlpha::EXPLICIT, out);
  if (code == "DXT5") return readColorBlocks(reader, levels, decodeS3TC, BlockAlpha::INTERPOLATED, out);
  return false;
}

bool decodeKtx(Bytes bytes, DecodedImage& out) {
  ByteReader reader(bytes);
  Levels levels;
  reader.seek(28);
  std::uint32_t format = reader.u32();
  reader.skip(4);
  levels.width = reader.u32();
  levels.height = reader.u32();
  reader.seek(56);
  levels.count = reader.u32();
  levels.before = 4;          // its length, which follows from its size
  reader.skip(reader.u32());  // keys and values
  // The format number alone settles how alpha is stored; numbers not listed are refused.
  switch (format) {
    case 0x8C92:
      return readColorBlocks(reader, levels, decodeATITC, BlockAlpha::NONE, out);
    case 0x8C93:
      return readColorBlocks(reader, levels, decodeATITC, BlockAlpha::EXPLICIT, out);
    case 0x87EE:
      return readColorBlocks(reader, levels, decodeATITC, BlockAlpha::INTERPOLATED, out);
    default:
      return false;
  }
}

}  // namespace engine
