/*
 * Decodes S3TC and ATITC blocks of 4 x 4 pixels to R, G, B, A bytes in rows without gaps. Both
 * formats share the loop in decodeBlocks, whose template parameter is the function that makes a
 * block's four colours. The loop reads the alpha word, if the kind has one, then two end colours
 * and 2-bit indices, and writes the part of the block that lies inside the picture.
 */
#include <algorithm>
#include <cstring>

#include "engine/foundation/base/ByteReader.h"
#include "engine/renderer/image/blocks.h"

namespace engine {

// Colours are words with red in the lowest byte. Red and blue are reckoned together, green apart from them, so that
// each channel has an empty byte above it.
static constexpr std::uint32_t redBlue = 0x00FF00FF, green = 0x0000FF00;

struct Color {
  std::uint32_t rb, g;
  std::uint32_t word() const { return rb | g; }
};

// 21 / 64 serves as a third and is a little less: two ends of 248 give 744 * 21 >> 6 = 244. A
// channel's product is at most 765 * 21 = 16065, which fits the 16 bits up to the next channel;
// the mask drops what the shift brings down.
static Color twoThirds(Color near, Color far) {
  return {(2 * near.rb + far.rb) * 21 >> 6 & redBlue, (2 * near.g + far.g) * 21 >> 6 & green};
}

static std::uint32_t repeatTopBits(std::uint32_t g) { return g | (g >> 6 & 0x300); }

using Palette = std::uint32_t[4];

static void s3tcColors(std::uint32_t c0, std::uint32_t c1, std::uint32_t alpha, bool threeColors, Palette& colors) {
  auto unpack = [](std::uint32_t c) { return Color{(c << 19 | c >> 8) & 0x00F800F8, repeatTopBits(c << 5 & 0xFC00)}; };
  Color first = unpack(c0), second = unpack(c1);
  colors[0] = first.word() | alpha;
  colors[1] = second.word() | alpha;
  // Without an alpha word, the order of the end colours picks the mode: c0 <= c1 gives one mixture
  // by halves, and a fourth entry that is black with alpha 0.
  if (threeColors && c0 <= c1) {
    colors[2] = ((first.rb + second.rb) >> 1 & redBlue) | ((first.g + second.g) >> 1 & green) | alpha;
    colors[3] = 0;
  } else {
    colors[2] = twoThirds(first, second).word() | alpha;
    colors[3] = twoThirds(second, first).word() | alpha;
  }
}

static void atitcColors(std::uint32_t c0, std::uint32_t c1, std::uint32_t alpha, bool, Palette& colors) {
  Color first{(c0 << 3 | c0 << 9) & 0x00F800F8, (c0 << 6 & 0xFC00) | (c0 & 0x300)};
  Color second{(c1 << 3 | c1 << 8) & 0x00F800F8, repeatTopBits(c1 << 5 & 0xFC00)};
  colors[3] = second.word() | alpha;
  // Bit 15 of c0 picks the mode here, not the order of the two. The ends sit at 2 and 3 or at 0
  // and 3, unlike S3TC's 0 and 1.
  if (c0 & 0x8000) {
    colors[0] = 0;
    colors[1] = ((first.rb - (second.rb >> 2)) & redBlue) | ((first.g - (second.g >> 2)) & green) | alpha;
    colors[2] = first.word() | alpha;
  } else {
    colors[0] = first.word() | alpha;
    colors[1] = twoThirds(first, second).word() | alpha;
    colors[2] = twoThirds(second, first).word() | alpha;
  }
}

// Two end points and 3 bits a pixel that choose between them.
static void interpolatedAlpha(std::uint64_t word, std::uint8_t (&alpha)[16]) {
  unsigned a0 = word & 255, a1 = word >> 8 & 255;
  unsigned steps[8] = {a0, a1};
  // a0 = 255 and a1 = 0 give six steps between, the first (6 * 255 + 0) / 7 = 218. With a0 <= a1
  // there are four, and 0 and 255 take the last two places.
  unsigned between = a0 > a1 ? 6 : 4;
  for (unsigned i = 1; i <= between; ++i) steps[i + 1] = ((between + 1 - i) * a0 + i * a1) / (between + 1);
  if (between == 4) {
    steps[6] = 0;
    steps[7] = 255;
  }
  for (unsigned i = 0; i < 16; ++i) alpha[i] = std::uint8_t(steps[word >> (16 + 3 * i) & 7]);
}

template <auto colorsOf>
static void decodeBlocks(std::span<const std::uint8_t> source, std::uint8_t* pixels, int width, int height,
                         BlockAlpha alpha) {
  ByteReader reader(source);
  for (int top = 0; top < height; top += 4)
    for (int left = 0; left < width; left += 4) {
      std::uint8_t alphas[16] = {};
      if (alpha != BlockAlpha::NONE) {
        auto word = reader.read<std::uint64_t>();
        if (alpha == BlockAlpha::INTERPOLATED)
          interpolatedAlpha(word, alphas);
        else
          for (unsigned i = 0; i < 16; ++i) alphas[i] = std::uint8_t((word >> (4 * i) & 15) * 17);
      }
      std::uint32_t c0 = reader.u16(), c1 = reader.u16(), indices = reader.u32();
      // The palette's alpha is 0 when the block brings its own alphas, as the two are joined by OR
      // below.
      bool opaque = alpha == BlockAlpha::NONE;
      Palette colors;
      colorsOf(c0, c1, opaque ? 0xFF000000 : 0, opaque, colors);

      // A block at the edge is read whole but written in part: width 6 leaves 2 columns at left =
      // 4.
      int columns = std::min(4, width - left), rows = std::min(4, height - top);
      for (int y = 0; y < rows; ++y)
        for (int x = 0; x < columns; ++x) {
          int i = 4 * y + x;
          std::uint32_t pixel = colors[indices >> (2 * i) & 3] | std::uint32_t(alphas[i]) << 24;
          std::uint8_t* to = pixels + 4 * (std::size_t(top + y) * std::size_t(width) + std::size_t(left + x));
          for (int channel = 0; channel < 4; ++channel) to[channel] = std::uint8_t(pixel >> (8 * channel));
        }
    }
}

void decodeS3TC(std::span<const std::uint8_t> source, std::uint8_t* pixels, int width, int height, BlockAlpha alpha) {
  decodeBlocks<s3tcColors>(source, pixels, width, height, alpha);
}

void decodeATITC(std::span<const std::uint8_t> source, std::uint8_t* pixels, int width, int height, BlockAlpha alpha) {
  decodeBlocks<atitcColors>(source, pixels, width, height, alpha);
}

}  // namespace engine
