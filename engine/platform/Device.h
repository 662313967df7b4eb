// Services of the device that need no object: screen density, accelerometer, text in a system font.
#pragma once
#include <string>

#include "engine/foundation/base/Data.h"

namespace engine {

struct FontDefinition;

class Device {
 public:
  // The low four bits align horizontally (1 left, 2 right, 3 centre), the high ones vertically (1 top, 2 bottom,
  // 3 centre).
  enum class TextAlign : unsigned char {
    TOP_LEFT = 0x11,
    TOP_RIGHT = 0x12,
    TOP = 0x13,
    BOTTOM_LEFT = 0x21,
    BOTTOM_RIGHT = 0x22,
    BOTTOM = 0x23,
    LEFT = 0x31,
    RIGHT = 0x32,
    CENTER = 0x33
  };

  static int getDPI();
  static void setAccelerometerEnabled(bool enabled);  // samples come as EventAcceleration
  static void setAccelerometerInterval(float seconds);
  static void setKeepScreenOn(bool keep);

  // RGBA pixels, premultiplied; empty for a text that is empty, no UTF-8 or larger than any texture.
  static Data getTextureDataForText(const std::string& text, const FontDefinition& definition, TextAlign align,
                                    int& width, int& height, bool& hasPremultipliedAlpha);
};

}  // namespace engine
