// A bitmap font: a picture of letters and the ".fnt" file that describes it.
#pragma once
#include "engine/foundation/math/Vec2.h"
#include "engine/label/fonts/Font.h"

namespace engine {

class BMFontConfiguration;

class FontFNT : public Font {
 public:
  // The offset moves all letters in the picture, in pixels. Null when the file or its picture can't be used.
  static RefPtr<FontFNT> create(const std::string& fontFile, const Vec2& imageOffset);
  ~FontFNT() override;

  RefPtr<FontAtlas> createFontAtlas() override;
  std::vector<int> getHorizontalKerningForTextUTF16(const std::u16string& text) const override;
  int getHorizontalKerningForChars(char16_t first, char16_t second) const;

 private:
  FontFNT(BMFontConfiguration* configuration, const Vec2& imageOffset);

  RefPtr<BMFontConfiguration> configuration;
  Vec2 imageOffset;
};

}  // namespace engine
