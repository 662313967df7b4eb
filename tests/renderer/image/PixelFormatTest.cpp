/*
 * Checks the conversion of pixel arrays between formats, one table for pairs that convert and one
 * for pairs that do not. The returned format tells the caller which happened: the target after a
 * conversion, the source if the input is to be used as it is.
 */
#include "engine/renderer/image/PixelFormat.h"

#include <gtest/gtest.h>

using engine::PixelFormat;
using Bytes = std::vector<std::uint8_t>;

// Narrow channels keep their high bits: 100 becomes 12 in 5 bits, 25 in 6 and 6 in 4. Grey is a
// weighted sum, so pure red gives 0.299 * 255 = 76.
TEST(PixelFormat, ConversionsCutChannelsAndWeighColours) {
  using enum PixelFormat;
  // Packed pixels are compared as bytes, low byte first.
  auto word = [](unsigned value) { return Bytes{std::uint8_t(value), std::uint8_t(value >> 8)}; };
  const Bytes grey = {100}, greyAlpha = {100, 200}, red = {255, 0, 0}, color = {200, 100, 50, 128};
  struct {
    PixelFormat from, to;
    Bytes pixel, expected;
  } cases[] = {
      {I8, RGBA8888, grey, {100, 100, 100, 255}},
      {I8, RGB565, grey, word(12 << 11 | 25 << 5 | 12)},
      {I8, RGB5A1, grey, word(12 << 11 | 12 << 6 | 12 << 1 | 1)},
      {AI88, A8, greyAlpha, {200}},
      {AI88, RGBA4444, greyAlpha, word(0x666C)},
      {RGB888, I8, red, {76}},
      {RGB888, AI88, red, {76, 255}},
      {RGB888, RGBA4444, {255, 255, 255}, {255, 255}},
      {RGBA8888, AI88, color, {124, 128}},
      {RGBA8888, RGB565, color, word(25 << 11 | 25 << 5 | 6)},
      {RGBA8888, RGB5A1, color, word(25 << 11 | 12 << 6 | 6 << 1 | 1)},
  };
  for (auto& c : cases) {
    SCOPED_TRACE(testing::Message() << int(c.from) << " to " << int(c.to));
    Bytes input = c.pixel, output;
    // The pixel is doubled to show that the conversion steps correctly from one to the next.
    input.insert(input.end(), c.pixel.begin(), c.pixel.end());
    input.push_back(1);  // no whole pixel
    // With formats of one byte the extra byte would be a whole pixel and lengthen the output.
    if (c.pixel.size() == 1) input.pop_back();
    ASSERT_EQ(convertPixels(input, c.from, c.to, output), c.to);
    Bytes expected = c.expected;
    expected.insert(expected.end(), c.expected.begin(), c.expected.end());
    EXPECT_EQ(output, expected);
  }
}

TEST(PixelFormat, WhatCannotBeConvertedStaysAsItIs) {
  using enum PixelFormat;
  const std::pair<PixelFormat, PixelFormat> cases[] = {{I8, A8},          {RGB888, A8},       {RGBA8888, AUTO},
                                                       {RGB888, RGB888},  {RGB565, RGBA8888}, {PVRTC4, RGBA8888},
                                                       {RGBA8888, PVRTC4}};
  for (auto [from, to] : cases) {
    Bytes output;
    EXPECT_EQ(convertPixels(Bytes(12, 9), from, to, output), from) << int(from) << " to " << int(to);
    EXPECT_TRUE(output.empty());
  }
}
