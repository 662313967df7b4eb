// How a text looks that the device draws with one of its own fonts: Texture2D::initWithString, Device and LabelTTF take
// it. Sizes are in points; the texture scales them to pixels.
#pragma once
#include <string>

#include "engine/foundation/math/Color.h"
#include "engine/foundation/math/Geometry.h"

namespace engine {

enum class TextHAlignment : int { LEFT, CENTER, RIGHT };
enum class TextVAlignment : int { TOP, CENTER, BOTTOM };

struct FontShadow {
  bool enabled = false;
  Size offset;
  float blur = 0, opacity = 0;
};

struct FontStroke {
  bool enabled = false;
  Color3B color;
  float size = 0;
};

struct FontDefinition {
  std::string fontName;  // a family, or a font file of the game
  int fontSize = 0;
  TextHAlignment alignment = TextHAlignment::CENTER;
  TextVAlignment vertAlignment = TextVAlignment::TOP;
  Size dimensions;  // a side of 0 is as long as the text needs
  Color3B fontFillColor = Color3B(255, 255, 255);
  FontShadow shadow;
  FontStroke stroke;
};

}  // namespace engine
