#include "engine/label/fonts/Font.h"

#include "engine/foundation/text/StringUtils.h"

namespace engine {

static std::string lettersBetween(char16_t first, char16_t last) {
  std::u16string letters;
  for (char16_t letter = first; letter <= last; ++letter) letters += letter;
  std::string utf8;
  StringUtils::convertUtf16ToUtf8(letters, utf8);
  return utf8;
}

void Font::setCurrentGlyphCollection(GlyphCollection collection, const char* customText) {
  const bool builtIn = collection == GlyphCollection::NEHE || collection == GlyphCollection::ASCII;
  customGlyphs = customText && !builtIn ? std::optional<std::string>(customText) : std::nullopt;
  usedGlyphs = collection;
}

const char* Font::getCurrentGlyphCollection() const {
  static const std::string plain = lettersBetween(' ', '~'), latin = lettersBetween(0xA1, 0xFE) + plain;
  if (customGlyphs) return customGlyphs->c_str();
  if (usedGlyphs == GlyphCollection::NEHE) return plain.c_str();
  return usedGlyphs == GlyphCollection::ASCII ? latin.c_str() : nullptr;
}

}  // namespace engine
