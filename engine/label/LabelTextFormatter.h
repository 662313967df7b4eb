// Where the letters of a text stand: it measures them, breaks lines that are too long, and aligns them in their box.
// Label hands it the settings and takes over the letters.
#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/foundation/math/Geometry.h"
#include "engine/label/fonts/FontAtlas.h"
#include "engine/platform/FontDefinition.h"

namespace engine {

struct LetterInfo {
  FontLetterDefinition def;  // not valid for line feeds, blanks at which a line breaks, and what the font lacks
  Vec2 position;             // upper left corner in the label, in points
  Size contentSize;          // points
  int atlasIndex = -1;       // of its quad among those of its page; -1: it has none
};

class LabelTextFormatter {
 public:
  // ---- Settings ----
  const FontAtlas* atlas = nullptr;  // holds all letters of the text that the font has
  std::string_view fontFile;         // to tell which font lacks a letter; none for a character map
  std::string askedBy;               // the line of the script that has set the text
  float pixelScale = 1;              // points for each pixel of the font
  float letterScale = 1;             // of the sizes in the atlas
  float lineHeight = 0;              // font pixels, as the next
  float additionalKerning = 0;
  unsigned width = 0, height = 0;  // of the box, in points; 0: none
  unsigned maxLineWidth = 0;       // points
  bool breakInsideWords = false;
  bool clipMargin = false;  // leaves no room above the first line's letters and below the last line's
  TextHAlignment hAlignment = TextHAlignment::LEFT;
  TextVAlignment vAlignment = TextVAlignment::TOP;

  // ---- Result ----
  std::u16string text;              // to set before; gets the line feeds of wrapping
  std::vector<LetterInfo> letters;  // by their place in the text that was set; fewer when its box is full
  Size size;
  int lineCount = 0;
  void layOut();

  static int countLines(const std::u16string& text);  // a line feed at the end begins none

 private:
  void place();
  void tellMissing(std::size_t index) const;
  std::vector<std::size_t> wrap();
  void align();
};

}  // namespace engine
