// Small image files of every format, made in memory.
#pragma once
#include <bit>
#include <cstdint>
#include <string_view>
#include <vector>

namespace samples {

using Bytes = std::vector<std::uint8_t>;

// Appends to a growing byte array; each call returns the writer itself, so a header can be written
// as one chain. The order affects only numbers of more than one byte and can be set when the
// writer is created.
struct Writer {
  Bytes bytes = {};
  std::endian order = std::endian::little;

  Writer& text(std::string_view value) { return add({value.begin(), value.end()}); }
  Writer& add(const Bytes& more) {
    bytes.insert(bytes.end(), more.begin(), more.end());
    return *this;
  }
  // Values are cut to their low 8 bits and appended from left to right.
  template <class... Numbers>
  Writer& u8(Numbers... values) {
    (bytes.push_back(std::uint8_t(values)), ...);
    return *this;
  }
  template <class... Numbers>
  Writer& u16(Numbers... values) {
    (number(std::uint64_t(values), 2), ...);
    return *this;
  }
  template <class... Numbers>
  Writer& u32(Numbers... values) {
    (number(std::uint64_t(values), 4), ...);
    return *this;
  }
  Writer& u64(std::uint64_t value) { return number(value, 8); }
  // Fills up with zeros to an absolute size, not by an amount. A size below the present one would
  // cut off what is already written.
  Writer& padTo(std::size_t size) {
    bytes.resize(size);
    return *this;
  }

 private:
  Writer& number(std::uint64_t value, int length) {
    // Picks the byte to send next: 0x0102 in two bytes gives 02 01 in little-endian order and 01
    // 02 in big-endian.
    for (int i = 0; i < length; ++i) u8(value >> 8 * (order == std::endian::little ? i : length - 1 - i));
    return *this;
  }
};

enum PngColor { GREY = 0, RGB = 2, PALETTE = 3, GREY_ALPHA = 4, RGBA = 6 };
struct Png {
  int width, height, depth;
  PngColor color;
  Bytes rows;  // each row's samples, filled up to whole bytes
  // Three bytes for each palette entry, and one alpha for each entry from the first on; entries
  // without one are opaque. Empty arrays leave out their chunk.
  Bytes palette = {}, transparency = {};
};
Bytes png(const Png& picture);
Bytes jpeg(int width, int height, int channels, const Bytes& pixels, int passes = 0);  // grey only: of 64 scans each
Bytes inkJpeg(int width, int height, const Bytes& pixels, bool marked);  // marked: as programs for print save it
Bytes webp(int width, int height, const Bytes& rgba);
Bytes tiff(int width, int height, const Bytes& pixels);  // grey or RGB, with straight alpha

struct Tga {
  // Type 2 is plain colour, 3 plain grey and 10 colour in runs; 1 needs a palette, which is not
  // written.
  int type, depth, width, height;
  Bytes pixels;
  bool topFirst = false;
  Bytes id = {};
  // Goes into the low bits of the last header byte, next to the flag for topFirst.
  int alphaBits = 0;
};
Bytes tga(const Tga& picture);

Bytes pvr2(int width, int height, int format, const Bytes& data);
Bytes pvr3(int width, int height, std::uint64_t format, int levels, const Bytes& data, bool premultiplied = false);
Bytes pkm(int width, int height, const Bytes& blocks);
Bytes dds(int width, int height, std::string_view code, int levels, const Bytes& blocks);
Bytes ktx(int width, int height, unsigned format, const std::vector<Bytes>& levels);

Bytes gzip(const Bytes& content);

}  // namespace samples
