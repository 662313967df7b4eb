/*
 * Holds one table that describes the pixel formats to OpenGL, and converts pictures between the
 * uncompressed ones. convertPixels asks conversion for a loop: the source format picks the reader
 * there, and convertTo picks the writer by the target format. Each pair becomes its own instance
 * of convertAll, so the indirect call happens once for a picture, not once for a pixel. Between
 * reader and writer a pixel passes through Pixel, with 8 bits in each channel. The step sizes come
 * from the table, so a format that takes part in conversion needs a row there.
 */
#include "engine/renderer/image/PixelFormat.h"

#include <cstring>

#include "engine/renderer/gl/gl.h"

namespace engine {

static constexpr std::uint32_t bgra = 0x80E1;  // GL_BGRA has two names, by extension
// Fills the GL format and type of the compressed rows, which have only an internal format.
static constexpr std::uint32_t none = 0xFFFFFFFF;

// NONE, AUTO and the formats from ETC on have no row, so a lookup of them answers null.
static constexpr PixelFormatInfo formats[] = {
    {PixelFormat::BGRA8888, bgra, bgra, GL_UNSIGNED_BYTE, 32, false, true, nullptr},
    {PixelFormat::RGBA8888, GL_RGBA, GL_RGBA, GL_UNSIGNED_BYTE, 32, false, true, "RGBA8888"},
    {PixelFormat::RGB888, GL_RGB, GL_RGB, GL_UNSIGNED_BYTE, 24, false, false, "RGB888"},
    {PixelFormat::RGB565, GL_RGB, GL_RGB, GL_UNSIGNED_SHORT_5_6_5, 16, false, false, "RGB565"},
    {PixelFormat::A8, GL_ALPHA, GL_ALPHA, GL_UNSIGNED_BYTE, 8, false, false, "A8"},
    {PixelFormat::I8, GL_LUMINANCE, GL_LUMINANCE, GL_UNSIGNED_BYTE, 8, false, false, "I8"},
    {PixelFormat::AI88, GL_LUMINANCE_ALPHA, GL_LUMINANCE_ALPHA, GL_UNSIGNED_BYTE, 16, false, true, "AI88"},
    {PixelFormat::RGBA4444, GL_RGBA, GL_RGBA, GL_UNSIGNED_SHORT_4_4_4_4, 16, false, true, "RGBA4444"},
    {PixelFormat::RGB5A1, GL_RGBA, GL_RGBA, GL_UNSIGNED_SHORT_5_5_5_1, 16, false, true, "RGB5A1"},
    {PixelFormat::PVRTC4, 0x8C00, none, none, 4, true, false, "PVRTC4"},
    {PixelFormat::PVRTC4A, 0x8C02, none, none, 4, true, true, nullptr},
    {PixelFormat::PVRTC2, 0x8C01, none, none, 2, true, false, "PVRTC2"},
    {PixelFormat::PVRTC2A, 0x8C03, none, none, 2, true, true, nullptr},
};

// The rows are static, so the pointer stays valid as long as the program runs.
const PixelFormatInfo* pixelFormatInfo(PixelFormat format) {
  for (auto& row : formats)
    if (row.format == format) return &row;
  return nullptr;
}

std::span<const PixelFormatInfo> pixelFormatTable() { return formats; }

// ---- Conversion: every source is read as one of these pixels, every target written from one ----

struct Pixel {
  unsigned r, g, b, a;
  bool grey;  // r holds the intensity

  // The weights add up to 1000 and 500 rounds to the nearest: white gives 255500 / 1000 = 255,
  // pure red 76745 / 1000 = 76. Grey pixels skip the sum, as r is already the answer.
  unsigned intensity() const { return grey ? r : (299 * r + 587 * g + 114 * b + 500) / 1000; }
};

static Pixel readI8(const std::uint8_t* p) { return {p[0], p[0], p[0], 255, true}; }
static Pixel readAI88(const std::uint8_t* p) { return {p[0], p[0], p[0], p[1], true}; }
static Pixel readRGB888(const std::uint8_t* p) { return {p[0], p[1], p[2], 255, false}; }
static Pixel readRGBA8888(const std::uint8_t* p) { return {p[0], p[1], p[2], p[3], false}; }

// Copied byte by byte because `to` need not be aligned for 16 bits. The word keeps the machine's
// byte order, which is how GL reads its packed 16-bit types.
static void writeWord(std::uint8_t* to, unsigned value) {
  auto word = std::uint16_t(value);
  std::memcpy(to, &word, 2);
}
static void writeRGBA8888(const Pixel& p, std::uint8_t* to) {
  to[0] = std::uint8_t(p.r);
  to[1] = std::uint8_t(p.g);
  to[2] = std::uint8_t(p.b);
  to[3] = std::uint8_t(p.a);
}
static void writeRGB888(const Pixel& p, std::uint8_t* to) {
  to[0] = std::uint8_t(p.r);
  to[1] = std::uint8_t(p.g);
  to[2] = std::uint8_t(p.b);
}
// The low bits are cut off, not rounded: 255, 128, 0 becomes 31, 32, 0, the word 0xFC00.
static void writeRGB565(const Pixel& p, std::uint8_t* to) { writeWord(to, p.r >> 3 << 11 | p.g >> 2 << 5 | p.b >> 3); }
static void writeA8(const Pixel& p, std::uint8_t* to) { to[0] = std::uint8_t(p.a); }
static void writeI8(const Pixel& p, std::uint8_t* to) { to[0] = std::uint8_t(p.intensity()); }
static void writeAI88(const Pixel& p, std::uint8_t* to) {
  to[0] = std::uint8_t(p.intensity());
  to[1] = std::uint8_t(p.a);
}
static void writeRGBA4444(const Pixel& p, std::uint8_t* to) {
  writeWord(to, p.r >> 4 << 12 | p.g >> 4 << 8 | p.b >> 4 << 4 | p.a >> 4);
}
// Alpha keeps its top bit alone: 128 and above is opaque, 127 and below is transparent.
static void writeRGB5A1(const Pixel& p, std::uint8_t* to) {
  writeWord(to, p.r >> 3 << 11 | p.g >> 3 << 6 | p.b >> 3 << 1 | p.a >> 7);
}

template <auto Read, auto Write>
static void convertAll(const std::uint8_t* from, std::size_t fromStep, std::uint8_t* to, std::size_t toStep,
                       std::size_t count) {
  for (; count; --count, from += fromStep, to += toStep) Write(Read(from), to);
}
using Convert = void (*)(const std::uint8_t*, std::size_t, std::uint8_t*, std::size_t, std::size_t);

// The default covers targets without a writer, such as BGRA8888 and the compressed formats.
template <auto Read>
static Convert convertTo(PixelFormat to) {
  switch (to) {
    case PixelFormat::RGBA8888:
      return convertAll<Read, writeRGBA8888>;
    case PixelFormat::RGB888:
      return convertAll<Read, writeRGB888>;
    case PixelFormat::RGB565:
      return convertAll<Read, writeRGB565>;
    case PixelFormat::A8:
      return convertAll<Read, writeA8>;
    case PixelFormat::I8:
      return convertAll<Read, writeI8>;
    case PixelFormat::AI88:
      return convertAll<Read, writeAI88>;
    case PixelFormat::RGBA4444:
      return convertAll<Read, writeRGBA4444>;
    case PixelFormat::RGB5A1:
      return convertAll<Read, writeRGB5A1>;
    default:
      return nullptr;
  }
}

// Null means that the data is to be used as it is. Sources are the four formats with whole bytes
// for each channel.
static Convert conversion(PixelFormat from, PixelFormat to) {
  bool hasAlpha = from == PixelFormat::AI88 || from == PixelFormat::RGBA8888;
  if (from == to || (to == PixelFormat::A8 && !hasAlpha)) return nullptr;  // a picture without alpha stays visible
  switch (from) {
    case PixelFormat::I8:
      return convertTo<readI8>(to);
    case PixelFormat::AI88:
      return convertTo<readAI88>(to);
    case PixelFormat::RGB888:
      return convertTo<readRGB888>(to);
    case PixelFormat::RGBA8888:
      return convertTo<readRGBA8888>(to);
    default:
      return nullptr;
  }
}

// Bytes after the last whole pixel are dropped: 10 bytes of RGB888 make 3 pixels, thus 12 bytes of
// RGBA8888. `data` must not lie in `out`, which is cleared and resized before the pixels are read.
PixelFormat convertPixels(std::span<const std::uint8_t> data, PixelFormat from, PixelFormat to,
                          std::vector<std::uint8_t>& out) {
  out.clear();
  Convert convert = conversion(from, to);
  if (!convert) return from;
  // Neither lookup can be null, nor a step 0: conversion found a function, and it does so only for
  // formats with a row and at least 8 bits.
  auto fromStep = std::size_t(pixelFormatInfo(from)->bitsPerPixel / 8);
  auto toStep = std::size_t(pixelFormatInfo(to)->bitsPerPixel / 8);
  std::size_t count = data.size() / fromStep;
  out.resize(count * toStep);
  convert(data.data(), fromStep, out.data(), toStep, count);
  return to;
}

}  // namespace engine
