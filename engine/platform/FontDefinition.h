// How a text is drawn with a system font: face, box and alignment, fill, shadow and stroke.
#pragma once
#include <string>

#include "engine/foundation/math/Color.h"
#include "engine/foundation/math/Geometry.h"

namespace engine {

enum class TextHAlignment { LEFT, CENTER, RIGHT };
enum class TextVAlignment { TOP, CENTER, BOTTOM };

struct FontDefinition {
  std::string fontName;
  int fontSize = 0;
  TextHAlignment fontAlignmentH = TextHAlignment::CENTER;
  TextVAlignment fontAlignmentV = TextVAlignment::TOP;
  Size fontDimensions;  // zero: as large as the text
  Color3B fontFillColor = {255, 255, 255};

  bool shadowEnabled = false;
  Size shadowOffset;
  float shadowBlur = 0;
  float shadowOpacity = 0;

  bool strokeEnabled = false;
  Color3B strokeColor;
  float strokeSize = 0;
};

}  // namespace engine
