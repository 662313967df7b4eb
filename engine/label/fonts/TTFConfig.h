// Which TrueType font a label uses, and how its letters are made.
#pragma once
#include <string>

namespace engine {

// What is drawn into the font's atlas at once; all other letters follow when a text first needs them.
enum class GlyphCollection { DYNAMIC, NEHE, ASCII, CUSTOM };  // nothing, 95 or 189 Latin letters, customGlyphs

struct TTFConfig {
  std::string fontFilePath;
  int fontSize = 12;  // points
  GlyphCollection glyphs = GlyphCollection::DYNAMIC;
  std::string customGlyphs;
  bool distanceFieldEnabled = false;  // letters stay sharp at any scale, and may glow
  int outlineSize = 0;                // points; an outlined font has no distance field
};

}  // namespace engine
