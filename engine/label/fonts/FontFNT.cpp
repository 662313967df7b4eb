/*
 * Builds a FontAtlas from a table of letters and one ready picture, without drawing anything.
 * create loads the table into a configuration, which the font holds from then on. createFontAtlas
 * copies the place and measures of each letter from it and adds the picture, while kerning is
 * looked up in the same configuration.
 */
#include "engine/label/fonts/FontFNT.h"

#include "engine/director/Director.h"
#include "engine/label/fonts/BMFontConfiguration.h"
#include "engine/label/fonts/FontAtlas.h"
#include "engine/renderer/texture/Texture2D.h"
#include "engine/renderer/texture/TextureCache.h"

namespace engine {

RefPtr<FontFNT> FontFNT::create(const std::string& fontFile, const Vec2& imageOffset) {
  BMFontConfiguration* configuration = loadBMFontConfiguration(fontFile);
  if (!configuration) return nullptr;
  return RefPtr<FontFNT>::adopt(new FontFNT(configuration, imageOffset));
}

FontFNT::FontFNT(BMFontConfiguration* configuration, const Vec2& imageOffset)
    : configuration(configuration), imageOffset(imageOffset) {}

FontFNT::~FontFNT() = default;

RefPtr<FontAtlas> FontFNT::createFontAtlas() {
  // A table without letters or line height is refused before the picture is loaded.
  if (configuration->getLetters().empty() || !configuration->getCommonHeight()) return nullptr;
  Texture2D* texture = Director::getInstance()->getTextureCache()->addImage(configuration->getAtlasName());
  if (!texture) return nullptr;
  auto atlas = RefPtr<FontAtlas>::adopt(new FontAtlas(this));
  atlas->setCommonLineHeight(float(configuration->getCommonHeight()));
  float scale = Director::getInstance()->getContentScaleFactor();
  // The place in the picture goes from pixels to points: x 54 with an offset of 10 at scale 2
  // gives U 32. Letter offsets and advance are handed on undivided.
  for (const BMFontDef& letter : configuration->getLetters())
    atlas->addLetterDefinition({.letterCharUTF16 = letter.letter,
                                .U = (letter.rect.origin.x + imageOffset.x) / scale,
                                .V = (letter.rect.origin.y + imageOffset.y) / scale,
                                .width = letter.rect.size.width / scale,
                                .height = letter.rect.size.height / scale,
                                .offsetX = float(letter.xOffset),
                                .offsetY = float(letter.yOffset),
                                .validDefinition = true,
                                .xAdvance = letter.xAdvance});
  atlas->addTexture(texture);
  return atlas;
}

std::vector<int> FontFNT::getHorizontalKerningForTextUTF16(const std::u16string& text) const {
  // Entry i is the gap between letters i - 1 and i, so the first stays 0 and an empty text gives
  // an empty list.
  std::vector<int> kernings(text.size());
  for (std::size_t i = 1; i < text.size(); ++i) kernings[i] = getHorizontalKerningForChars(text[i - 1], text[i]);
  return kernings;
}

int FontFNT::getHorizontalKerningForChars(char16_t first, char16_t second) const {
  return configuration->getKerning(first, second);
}

}  // namespace engine
