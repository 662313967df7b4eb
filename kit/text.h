// Text drawn with the system's fonts into a bitmap.
#pragma once
#include <array>
#include <cstdint>
#include <string>
#include <vector>

namespace kit {

struct Bitmap {
  int width = 0, height = 0;
  std::vector<std::uint8_t> pixels;  // red, green, blue, alpha; premultiplied; top row first
};

struct TextStyle {
  std::string font;           // family, or path of one of the game's font files; unknown: the system's font
  double size = 12;           // pixels
  int width = 0, height = 0;  // the box to fill, words wrap in it; 0: as large as the text
  enum { Left = 1, Right, Center } horizontal = Left;
  enum { Top = 1, Bottom, Middle } vertical = Top;
  std::array<std::uint8_t, 3> fill = {255, 255, 255};
  double stroke = 0;  // width of the line around each letter; the bitmap grows by as much on every side
  std::array<std::uint8_t, 3> strokeColor = {0, 0, 0};
  int largestSide = 16384;  // of the bitmap
};

bool isFontFile(const std::string& font);   // by the ending of its name
bool hasFontFile(const std::string& font);  // whether the game has the file, in whichever folder

// 0 x 0 for a text that is empty, no UTF-8 or too large.
Bitmap drawText(const std::string& utf8, const TextStyle& style);

}  // namespace kit
