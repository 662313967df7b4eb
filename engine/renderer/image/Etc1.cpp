/*
 * Decodes ETC1 blocks of 8 bytes to RGB888 or RGB565 rows. decodeETC1 reads two words a block,
 * decodeBlock turns them into 16 pixels in a buffer that the next block overwrites, and the part
 * inside the picture is copied out. A block has two halves with a base colour each; a pixel adds
 * one number to all three channels of its half's base.
 */
#include <algorithm>
#include <cstring>

#include "engine/foundation/base/ByteReader.h"
#include "engine/renderer/image/blocks.h"

namespace engine {

static constexpr int modifiers[8][2] = {{2, 8}, {5, 17}, {9, 29}, {13, 42}, {18, 60}, {24, 80}, {33, 106}, {47, 183}};

static int from4Bits(unsigned value) { return int(value << 4 | value); }
static int from5Bits(unsigned value) { return int(value << 3 | value >> 2); }

// 4 x 4 pixels as R, G, B. The two words are big-endian: colours and tables first, then a bit plane for each half.
static void decodeBlock(std::uint32_t colors, std::uint32_t indices, std::uint8_t (&block)[4][4][3]) {
  bool differential = colors & 2, flipped = colors & 1;  // flipped: an upper and a lower half, else left and right
  int base[2][3];
  for (int channel = 0; channel < 3; ++channel) {
    unsigned byte = colors >> (24 - 8 * channel) & 255;
    if (differential) {
      // Three bits in two's complement: byte 0x87 holds 16 and 7, which means -1, so the bases are
      // from5Bits(16) = 132 and from5Bits(15) = 123. The mask wraps a sum outside 0 to 31.
      int difference = int(byte & 7);
      if (difference > 3) difference -= 8;
      base[0][channel] = from5Bits(byte >> 3);
      base[1][channel] = from5Bits(unsigned(int(byte >> 3) + difference) & 31);
    } else {
      base[0][channel] = from4Bits(byte >> 4);
      base[1][channel] = from4Bits(byte & 15);
    }
  }
  const int* table[2] = {modifiers[colors >> 5 & 7], modifiers[colors >> 2 & 7]};
  for (int x = 0; x < 4; ++x)
    for (int y = 0; y < 4; ++y) {
      int half = (flipped ? y : x) / 2, bit = x * 4 + y;  // the planes go down the columns
      // The low 16 bits choose the smaller or larger step, the high 16 its sign: table 0 with both
      // bits set gives -8.
      int modifier = table[half][indices >> bit & 1];
      if (indices >> (16 + bit) & 1) modifier = -modifier;
      for (int channel = 0; channel < 3; ++channel)
        block[y][x][channel] = std::uint8_t(std::clamp(base[half][channel] + modifier, 0, 255));
    }
}

// Low bits are cut off, not rounded. Pure red packs to 0xF800 and is written low byte first, as 00
// F8.
static void copyAs565(std::uint8_t* to, const std::uint8_t (&row)[4][3], int count) {
  for (const auto& [red, green, blue] : std::span(row, std::size_t(count))) {
    const int packed = red >> 3 << 11 | green >> 2 << 5 | blue >> 3;
    *to++ = std::uint8_t(packed);
    *to++ = std::uint8_t(packed >> 8);
  }
}

int decodeETC1(std::span<const std::uint8_t> source, std::uint8_t* pixels, int width, int height, int pixelSize,
               std::size_t stride) {
  if (pixelSize != 2 && pixelSize != 3) return -1;
  // The stride counts bytes from one row to the next; 0 means rows without gaps.
  if (!stride) stride = std::size_t(pixelSize) * std::size_t(width);
  ByteReader reader(source, std::endian::big);
  std::uint8_t block[4][4][3];
  for (int top = 0; top < height; top += 4)
    for (int left = 0; left < width; left += 4) {
      // Read in a statement of its own: the order in which arguments are evaluated is not fixed,
      // and the colours come first.
      std::uint32_t colors = reader.u32();
      decodeBlock(colors, reader.u32(), block);
      int columns = std::min(4, width - left), rows = std::min(4, height - top);
      for (int y = 0; y < rows; ++y) {
        std::uint8_t* to = pixels + std::size_t(top + y) * stride + std::size_t(left * pixelSize);
        if (pixelSize == 3)
          std::memcpy(to, block[y], std::size_t(3 * columns));
        else
          copyAs565(to, block[y], columns);
      }
    }
  return 0;
}

}  // namespace engine
