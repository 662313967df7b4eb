// Text drawn with the system's fonts into a bitmap.
#pragma once
#include <cstdint>
#include <string>
#include <vector>

namespace kit {

struct Bitmap {
  int width = 0, height = 0;
  std::vector<std::uint8_t> pixels;  // red, green, blue, alpha; premultiplied; top row first
};

struct TextStyle {
  std::string font;           // family, or name of a font file without folder and extension; unknown: the system's font
  double size = 12;           // pixels
  int width = 0, height = 0;  // the box to fill and to wrap words in; 0: as large as the text
  enum { Left = 1, Right, Center } horizontal = Left;
  enum { Top = 1, Bottom, Middle } vertical = Top;
  std::uint8_t fill[3] = {255, 255, 255};
  double stroke = 0;  // its width; the bitmap grows by this much on each side
  std::uint8_t strokeColor[3] = {0, 0, 0};
};

Bitmap drawText(const std::string& utf8, const TextStyle& style);  // 0 x 0 for text that is empty or no UTF-8

}  // namespace kit
