#include <algorithm>
#include <bit>
#include <cstddef>
#include <vector>

#include "engine/foundation/base/ByteReader.h"
#include "engine/renderer/image/blocks.h"

namespace engine {

// PVRTC keeps two small pictures, A and B, with one pixel for each block. Both are enlarged smoothly, and every pixel
// of the result lies somewhere between them: that is its weight, 0 (A) to 8 (B).

struct Rgba {
  int channels[4];  // 5 bits each, alpha 4
};

struct Block {
  std::uint32_t modulation;
  bool secondMode;
  Rgba a, b;
};

static int widen(unsigned value, int from, int to) { return int(value << (to - from) | value >> (2 * from - to)); }

// Colour A has one bit less of blue: its lowest bit is the block's mode.
static Rgba unpack(unsigned color, bool isA) {
  unsigned blueBits = isA ? 1 : 0;
  if (color & 0x8000)
    return {int(color >> 10 & 31), int(color >> 5 & 31), isA ? widen(color >> 1 & 15, 4, 5) : int(color & 31), 15};
  return {widen(color >> 8 & 15, 4, 5), widen(color >> 4 & 15, 4, 5),
          widen((color & 15) >> blueBits, 4 - int(blueBits), 5), int(color >> 12 & 7) << 1};
}

// The bits of row and column take turns, as far as the shorter side goes; the rest of the longer one follows above.
static std::size_t blockIndex(unsigned column, unsigned row, unsigned columns, unsigned rows) {
  std::size_t index = 0;
  int bits = std::countr_zero(std::min(columns, rows));
  for (int i = 0; i < bits; ++i)
    index |= std::size_t(row >> i & 1) << (2 * i) | std::size_t(column >> i & 1) << (2 * i + 1);
  return index | std::size_t((columns > rows ? column : row) >> bits) << (2 * bits);
}

static constexpr std::uint8_t transparent = 0x80;  // beside a weight
static constexpr std::uint8_t unknown = 0x40;      // to be reckoned from the neighbours

static std::uint8_t weightIn(const Block& block, int x, int y, bool twoBits) {
  static constexpr std::uint8_t four[] = {0, 3, 5, 8}, three[] = {0, 4, 4 | transparent, 8};
  int pixel = 4 * y + (twoBits ? x / 2 : x);  // in 2-bit blocks every second one has a code
  std::uint32_t code = (block.modulation >> (2 * pixel)) & 3;
  if (!twoBits) return (block.secondMode ? three : four)[code];
  if (!block.secondMode) return block.modulation >> (8 * y + x) & 1 ? 8 : 0;
  return (x + y) % 2 ? unknown : four[code];
}

static Rgba enlarge(const Rgba& p, const Rgba& q, const Rgba& r, const Rgba& s, int dx, int dy, int blockWidth) {
  Rgba result;
  for (int i = 0; i < 4; ++i) {
    int top = p.channels[i] * blockWidth + (q.channels[i] - p.channels[i]) * dx;
    int bottom = r.channels[i] * blockWidth + (s.channels[i] - r.channels[i]) * dx;
    int value = (bottom - top) * dy + 4 * top;
    value >>= (i < 3 ? 1 : 0) + (blockWidth == 8 ? 1 : 0);
    result.channels[i] = value + (value >> (i < 3 ? 5 : 4));
  }
  return result;
}

void decodePVRTC(std::span<const std::uint8_t> source, std::uint8_t* pixels, int width, int height, bool twoBits) {
  int blockWidth = twoBits ? 8 : 4;
  auto columns = unsigned(std::max(width / blockWidth, 2)), rows = unsigned(std::max(height / 4, 2));
  ByteReader reader(source);
  std::vector<Block> stored(std::size_t(columns) * rows), blocks;
  for (Block& block : stored) {
    block.modulation = reader.u32();
    std::uint32_t colors = reader.u32();
    block.secondMode = colors & 1;
    block.a = unpack(colors & 0xFFFF, true);
    block.b = unpack(colors >> 16, false);
  }
  blocks.reserve(stored.size());
  for (unsigned row = 0; row < rows; ++row)
    for (unsigned column = 0; column < columns; ++column)
      blocks.push_back(stored[blockIndex(column, row, columns, rows)]);
  auto blockAt = [&](unsigned column, unsigned row) -> const Block& {
    return blocks[(row & (rows - 1)) * columns + (column & (columns - 1))];
  };

  std::vector<std::uint8_t> weights(std::size_t(width) * std::size_t(height));
  auto weightAt = [&](int x, int y) -> std::uint8_t& {
    return weights[std::size_t(y & (height - 1)) * std::size_t(width) + std::size_t(x & (width - 1))];
  };
  for (int y = 0; y < height; ++y)
    for (int x = 0; x < width; ++x)
      weightAt(x, y) = weightIn(blockAt(unsigned(x / blockWidth), unsigned(y / 4)), x % blockWidth, y % 4, twoBits);

  for (int y = 0; y < height; ++y) {
    auto row = unsigned(((y - 2) & (height - 1)) / 4);
    for (int x = 0; x < width; ++x) {
      auto column = unsigned(((x - blockWidth / 2) & (width - 1)) / blockWidth);
      const Block &p = blockAt(column, row), &q = blockAt(column + 1, row);
      const Block &r = blockAt(column, row + 1), &s = blockAt(column + 1, row + 1);
      int dx = (x + blockWidth / 2) % blockWidth, dy = (y + 2) % 4;
      Rgba a = enlarge(p.a, q.a, r.a, s.a, dx, dy, blockWidth), b = enlarge(p.b, q.b, r.b, s.b, dx, dy, blockWidth);

      std::uint8_t code = weightAt(x, y);
      int weight = code & 15;
      if (code == unknown)
        weight = ((weightAt(x - 1, y) & 15) + (weightAt(x + 1, y) & 15) + (weightAt(x, y - 1) & 15) +
                  (weightAt(x, y + 1) & 15) + 2) /
                 4;
      for (int i = 0; i < 4; ++i)
        *pixels++ = std::uint8_t(((b.channels[i] - a.channels[i]) * weight + 8 * a.channels[i]) >> 3);
      if (code & transparent) pixels[-1] = 0;
    }
  }
}

}  // namespace engine
