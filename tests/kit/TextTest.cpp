/*
 * Draws short strings with kit::drawText and judges the returned bitmap by its size and by where
 * its opaque pixels lie. Ink reduces a bitmap to the bounds of those pixels, so alignment,
 * wrapping and clipping can be checked without comparing glyph shapes. A text that cannot be drawn
 * shows as a width of 0.
 */
#include "kit/text.h"

#include <gtest/gtest.h>

#include <limits>

#include "kit/imagefile.h"

using kit::TextStyle;

namespace {

// The part of the bitmap that is not empty.
struct Ink {
  // The bounds start inside out, so the first pixel found sets all four; without ink, right and
  // bottom stay -1.
  int left = 1 << 30, top = 1 << 30, right = -1, bottom = -1;
  explicit Ink(const kit::Bitmap& bitmap) {
    for (int y = 0; y < bitmap.height; ++y)
      for (int x = 0; x < bitmap.width; ++x)
        if (bitmap.pixels[(std::size_t(y) * bitmap.width + x) * 4 + 3] > 127) {
          left = std::min(left, x);
          right = std::max(right, x);
          top = std::min(top, y);
          bottom = std::max(bottom, y);
        }
  }
};

}  // namespace

TEST(Text, LiesInItsBoxAsAligned) {
  TextStyle style;
  style.font = "DejaVu Sans";
  style.size = 20;
  style.width = 200;
  style.height = 100;
  const Ink upperLeft(kit::drawText("HH", style));
  EXPECT_LT(upperLeft.left, 5);
  EXPECT_LT(upperLeft.top, 10);
  style.horizontal = TextStyle::Right;
  style.vertical = TextStyle::Bottom;
  const Ink lowerRight(kit::drawText("HH", style));
  EXPECT_GT(lowerRight.right, 194);
  EXPECT_GT(lowerRight.bottom, 90);
  style.horizontal = TextStyle::Center;
  style.vertical = TextStyle::Middle;
  const Ink middle(kit::drawText("HH", style));
  // Columns run from 0 to 199, so the ends of centred ink add up to 199, as 85 and 114 do.
  EXPECT_NEAR(middle.left + middle.right, 199, 2);
  EXPECT_NEAR(middle.top + middle.bottom, 99, 6);
}

TEST(Text, AccentsOnCapitalsFitInTheFirstLine) {
  for (const char* font : {"Helvetica", "Times", "Courier", "DejaVu Sans"}) {
    TextStyle style;
    style.font = font;
    style.size = 40;
    style.height = 200;
    const Ink first(kit::drawText("\u00c5\u00c9", style));
    // In the middle of the box there is room above the accents; a smaller height in the first
    // drawing would mean that they were cut off.
    style.vertical = TextStyle::Middle;
    const Ink middle(kit::drawText("\u00c5\u00c9", style));
    EXPECT_EQ(middle.bottom - middle.top, first.bottom - first.top) << font;
  }
}

TEST(Text, WrapsAtWordsAndDropsLinesBelowTheBox) {
  TextStyle style;
  style.size = 20;
  const kit::Bitmap line = kit::drawText("one two three", style);
  // One pixel less than the unwrapped text takes forces a break into two lines.
  style.width = line.width - 1;
  const kit::Bitmap wrapped = kit::drawText("one two three", style);
  EXPECT_EQ(wrapped.width, style.width);
  EXPECT_NEAR(wrapped.height, 2 * line.height, 1);
  // Five pixels are too few for the second line, which is left out, while the bitmap keeps the
  // height of the box.
  style.height = line.height + 5;
  EXPECT_EQ(kit::drawText("one two three", style).height, style.height);
  EXPECT_LT(Ink(kit::drawText("one two three", style)).bottom, line.height);
}

TEST(Text, StrokeSurroundsTheFill) {
  TextStyle style;
  style.size = 40;
  style.fill = {0, 255, 0};
  style.stroke = 4;
  style.strokeColor = {255, 0, 0};
  const kit::Bitmap bitmap = kit::drawText("I", style);
  const Ink ink(bitmap);
  // Reads from the row halfway down the ink.
  const auto pixel = [&](int x) {
    return &bitmap.pixels[(std::size_t(ink.top + ink.bottom) / 2 * bitmap.width + x) * 4];
  };
  EXPECT_GT(pixel(ink.left + 1)[0], 200);
  EXPECT_GT(pixel((ink.left + ink.right) / 2)[1], 200);
  EXPECT_GT(pixel(ink.right - 1)[0], 200);
}

TEST(Text, WhatCannotBeDrawnIsEmptyButAnUnknownFontIsReplaced) {
  TextStyle style;
  EXPECT_EQ(kit::drawText("", style).width, 0);
  // C3 announces a two-byte UTF-8 character, but 28 cannot continue one.
  EXPECT_EQ(kit::drawText("\xC3\x28", style).width, 0);
  style.width = style.height = std::numeric_limits<int>::max();
  style.stroke = 1;
  EXPECT_EQ(kit::drawText("x", style).width, 0);
  style = {};
  style.size = 1e9;
  EXPECT_EQ(kit::drawText("x", style).width, 0);
  style = {};
  style.font = "No such font";
  EXPECT_GT(Ink(kit::drawText("x", style)).right, 0);
}
