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
      int modifier = table[half][indices >> bit & 1];
      if (indices >> (16 + bit) & 1) modifier = -modifier;
      for (int channel = 0; channel < 3; ++channel)
        block[y][x][channel] = std::uint8_t(std::clamp(base[half][channel] + modifier, 0, 255));
    }
}

void decodeETC1(std::span<const std::uint8_t> source, std::uint8_t* pixels, int width, int height) {
  ByteReader reader(source, std::endian::big);
  std::uint8_t block[4][4][3];
  for (int top = 0; top < height; top += 4)
    for (int left = 0; left < width; left += 4) {
      std::uint32_t colors = reader.u32();
      decodeBlock(colors, reader.u32(), block);
      int columns = std::min(4, width - left), rows = std::min(4, height - top);
      for (int y = 0; y < rows; ++y)
        std::memcpy(pixels + 3 * (std::size_t(top + y) * std::size_t(width) + std::size_t(left)), block[y],
                    std::size_t(3 * columns));
    }
}

}  // namespace engine
