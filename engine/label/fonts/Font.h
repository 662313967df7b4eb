// Where the letters of a FontAtlas come from: a TrueType file, a picture with a ".fnt" file, or a grid of equal cells.
#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/foundation/base/Ref.h"
#include "engine/foundation/base/RefPtr.h"
#include "engine/label/fonts/TTFConfig.h"

namespace engine {

class FontAtlas;

class Font : public Ref {
 public:
  virtual RefPtr<FontAtlas> createFontAtlas() = 0;  // null when the font has no letters
  // Font pixels by which each letter moves towards or away from the one before it.
  virtual std::vector<int> getHorizontalKerningForTextUTF16(const std::u16string& text) const = 0;

  // ---- The letters that a TrueType font draws as soon as its atlas is made ----
  void setCurrentGlyphCollection(GlyphCollection collection, const char* customText = nullptr);
  const char* getCurrentGlyphCollection() const;  // UTF-8; null for none

 protected:
  GlyphCollection usedGlyphs = GlyphCollection::ASCII;

 private:
  std::optional<std::string> customGlyphs;
};

}  // namespace engine
