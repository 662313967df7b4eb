#include "engine/label/fonts/FontAtlas.h"

#include "engine/director/Director.h"
#include "engine/label/Label.h"
#include "engine/label/fonts/Font.h"
#include "engine/label/fonts/FontAtlasCache.h"
#include "engine/label/fonts/FontCharMap.h"
#include "engine/label/fonts/FontFreeType.h"
#include "engine/label/fonts/TTFConfig.h"
#include "engine/label/fonts/distanceMap.h"
#include "engine/renderer/texture/Texture2D.h"
#include "engine/renderer/texture/TextureCache.h"
#include "tests/support/EngineTest.h"

using namespace engine;

namespace {

class FontAtlasTest : public EngineTest {
 protected:
  static TTFConfig font(int size, int outline = 0, bool distanceField = false) {
    TTFConfig config;
    config.fontFilePath = "fonts/DejaVuSans.ttf";
    config.fontSize = size;
    config.outlineSize = outline;
    config.distanceFieldEnabled = distanceField;
    return config;
  }
};

}  // namespace

TEST_F(FontAtlasTest, EveryLetterHasAPlaceOfItsOwnInsideAPage) {
  std::u16string letters;
  for (char16_t letter = '!'; letter < 0x17F; ++letter)
    if (letter < 0x7F || (letter > 0xA0 && letter != 0xAD)) letters += letter;
  for (const TTFConfig& config :
       {font(8), font(27), font(60), font(100), font(300), font(20, 3), font(90, 12), font(20, 0, true)}) {
    SCOPED_TRACE(config.fontSize);
    RefPtr<FontAtlas> atlas = FontAtlasCache::getFontAtlasTTF(config);
    ASSERT_TRUE(atlas);
    atlas->prepareLetterDefinitions(letters);
    std::vector<std::vector<bool>> taken(atlas->getTextures().size(), std::vector<bool>(512 * 512));
    for (char16_t letter : letters) {
      const FontLetterDefinition* definition = atlas->getLetterDefinitionForChar(letter);
      ASSERT_TRUE(definition && definition->validDefinition) << int(letter);
      int left = int(definition->U), top = int(definition->V);
      int right = left + int(definition->width), bottom = top + int(definition->height);
      ASSERT_TRUE(left < right && right <= 512 && top < bottom && bottom <= 512) << int(letter);
      for (int y = top; y < bottom; ++y)
        for (int x = left; x < right; ++x) {
          auto pixel = taken[std::size_t(definition->textureID)][std::size_t(y * 512 + x)];
          ASSERT_FALSE(pixel) << int(letter) << " at " << x << ", " << y;
          pixel = true;
        }
    }
  }
}

TEST_F(FontAtlasTest, ALetterLargerThanAPageIsCut) {
  RefPtr<FontAtlas> atlas = FontAtlasCache::getFontAtlasTTF(font(900));
  atlas->prepareLetterDefinitions(u"MW");
  EXPECT_EQ(512, atlas->getLetterDefinitionForChar('M')->height);
  EXPECT_EQ(1, atlas->getLetterDefinitionForChar('W')->textureID - atlas->getLetterDefinitionForChar('M')->textureID);
}

TEST_F(FontAtlasTest, BlanksAdvanceAndUnknownLettersAreNotValid) {
  for (int outline : {0, 2}) {
    RefPtr<FontAtlas> atlas = FontAtlasCache::getFontAtlasTTF(font(20, outline));
    atlas->prepareLetterDefinitions(u" \u4e2d");
    const FontLetterDefinition* blank = atlas->getLetterDefinitionForChar(' ');
    EXPECT_TRUE(blank->validDefinition);
    EXPECT_EQ(0, blank->width);
    EXPECT_GT(blank->xAdvance, 2 * outline);
    EXPECT_FALSE(atlas->getLetterDefinitionForChar(u'\u4e2d')->validDefinition);
  }
}

TEST_F(FontAtlasTest, SharedWhileInUse) {
  RefPtr<FontAtlas> atlas = FontAtlasCache::getFontAtlasTTF(font(20));
  atlas->prepareLetterDefinitions(u"a");
  EXPECT_EQ(atlas, FontAtlasCache::getFontAtlasTTF(font(20)));
  EXPECT_NE(atlas, FontAtlasCache::getFontAtlasTTF(font(21)));
  EXPECT_NE(atlas, FontAtlasCache::getFontAtlasTTF(font(20, 1)));
  RefPtr<FontAtlas> field = FontAtlasCache::getFontAtlasTTF(font(20, 0, true));
  EXPECT_EQ(field, FontAtlasCache::getFontAtlasTTF(font(30, 0, true)));
  atlas = nullptr;
  EXPECT_FALSE(FontAtlasCache::getFontAtlasTTF(font(20))->getLetterDefinitionForChar('a'));
}

TEST_F(FontAtlasTest, FontsWithoutFileOrSensibleSizeAreRefused) {
  for (const char* file : {"", "missing.ttf", "fonts/DejaVuSans.LICENSE"}) {
    TTFConfig config = font(20);
    config.fontFilePath = file;
    EXPECT_FALSE(FontAtlasCache::getFontAtlasTTF(config)) << file;
  }
  EXPECT_FALSE(FontAtlasCache::getFontAtlasTTF(font(0)));
  EXPECT_FALSE(FontAtlasCache::getFontAtlasTTF(font(-3, 0, true)));
  EXPECT_FALSE(FontAtlasCache::getFontAtlasTTF(font(20000)));
  EXPECT_FALSE(FontAtlasCache::getFontAtlasTTF(font(20, 1000000)));
  EXPECT_FALSE(FontAtlasCache::getFontAtlasFNT("fonts/DejaVuSans.LICENSE"));
  EXPECT_FALSE(FontAtlasCache::getFontAtlasCharMap("label/digits.png", 0, 24, 48));
}

TEST_F(FontAtlasTest, KerningMovesTheSecondLetterOfAPair) {
  for (const RefPtr<FontAtlas>& atlas :
       {FontAtlasCache::getFontAtlasTTF(font(60)), FontAtlasCache::getFontAtlasFNT("label/small.fnt")}) {
    std::vector<int> kernings = atlas->getFont()->getHorizontalKerningForTextUTF16(u"AVo");
    ASSERT_EQ(3u, kernings.size());
    EXPECT_EQ(0, kernings[0]);
    EXPECT_LT(kernings[1], 0);
  }
}

TEST(DistanceMapTest, CountsSixteenForEachPixelFromTheEdge) {
  std::vector<std::uint8_t> map = makeDistanceMap(std::vector<std::uint8_t>(81, 255), 9, 9, 3);  // a square
  ASSERT_EQ(15u * 15, map.size());
  auto at = [&](int x, int y) { return int(map[std::size_t(y * 15 + x)]); };
  EXPECT_GT(at(3, 4), 128);
  EXPECT_LE(at(2, 4), 128);
  EXPECT_NEAR(16, at(4, 4) - at(3, 4), 1);
  EXPECT_NEAR(16, at(2, 4) - at(1, 4), 1);
  EXPECT_NEAR(16, at(7, 10) - at(7, 11), 1);
  EXPECT_LT(at(0, 14), at(3, 14));  // a corner is further away
}

TEST_F(FontAtlasTest, TheFontsCollectionIsDrawnAhead) {
  const struct {
    GlyphCollection collection;
    const char* custom;
    std::u16string drawn;  // of "aä€"
  } cases[] = {{GlyphCollection::NEHE, "€", u"a"},
               {GlyphCollection::ASCII, nullptr, u"aä"},
               {GlyphCollection::CUSTOM, "€", u"€"},
               {GlyphCollection::CUSTOM, nullptr, u""},
               {GlyphCollection::DYNAMIC, "€", u""}};
  for (const auto& row : cases) {
    const auto face = FontFreeType::create(font(12));
    face->setCurrentGlyphCollection(row.collection, row.custom);
    const auto atlas = face->createFontAtlas();
    std::u16string drawn;
    for (char16_t letter : {u'a', u'ä', u'€'})
      if (atlas->getLetterDefinitionForChar(letter)) drawn += letter;
    EXPECT_EQ(row.drawn, drawn);
  }
}

TEST_F(FontAtlasTest, ALabelShowsAnAtlasThatTheGameHasPutTogether) {
  Texture2D* white = director->getTextureCache()->getWhiteTexture();
  const auto atlas = RefPtr<FontAtlas>::adopt(new FontAtlas(FontCharMap::create(white, 1, 1, 'a')));
  Label* label = Label::create();
  EXPECT_FALSE(label->setFontAtlas(atlas, Label::LabelType::CHARMAP)) << "it has no page yet";

  atlas->addTexture(white, 1);
  atlas->addTexture(white, 0);
  atlas->setCommonLineHeight(30);
  atlas->addLetterDefinition(
      {.letterCharUTF16 = 'a', .width = 20, .height = 30, .textureID = 1, .validDefinition = true, .xAdvance = 20});
  ASSERT_TRUE(label->setFontAtlas(atlas, Label::LabelType::CHARMAP));
  label->setString("aaa");
  EXPECT_EQ(Size(60, 30), label->getContentSize());
  EXPECT_EQ(2u, atlas->getTextures().size());
}
