#include "engine/ui/text/Text.h"

#include "engine/label/Label.h"
#include "engine/ui/text/TextAtlas.h"
#include "engine/ui/text/TextBMFont.h"
#include "tests/ui/PaintedTest.h"

using namespace engine;
using namespace engine::ui;

namespace {

using TextTest = PaintedTest;

Label* labelOf(Widget* widget) { return static_cast<Label*>(widget->getVirtualRenderer()); }

}  // namespace

TEST_F(TextTest, AFileIsATrueTypeFontAndAnyOtherNameOneOfTheSystem) {
  auto* text = Text::create("Hello", "fonts/DejaVuSans.ttf", 15);
  const float width = text->getContentSize().width;
  EXPECT_EQ(Text::Type::TTF, text->getType());
  text->setFontSize(30);
  EXPECT_EQ(Label::LabelType::TTF, labelOf(text)->getLabelType());
  EXPECT_NEAR(2 * width, text->getContentSize().width, 6);
  text->setFontName("Helvetica");  // what the label has always had as its system font
  EXPECT_EQ(Text::Type::SYSTEM, text->getType());
  EXPECT_EQ(Label::LabelType::STRING_TEXTURE, labelOf(text)->getLabelType());
  EXPECT_EQ(30, labelOf(text)->getSystemFontSize());
  EXPECT_EQ("2", run("return ccui.Text:create('中文', 'Sans', 12):getStringLength()"));
}

TEST_F(TextTest, LinesWrapInItsAreaOnlyWhileItDoesNotIgnoreItsSize) {
  auto* text = Text::create("one two three four", "fonts/DejaVuSans.ttf", 20);
  text->setTextAreaSize({100.7f, 80.2f});
  show(text);
  EXPECT_EQ(1, labelOf(text)->getStringNumLines());
  text->ignoreContentAdaptWithSize(false);
  text->setTextAreaSize({100.7f, 80.2f});
  frame();
  EXPECT_TRUE(text->getTextAreaSize().equals({100, 80}));
  EXPECT_GT(labelOf(text)->getStringNumLines(), 1);
}

TEST_F(TextTest, AnEffectLeavesTheTextInItsPlace) {
  for (const char* font : {"Sans", "fonts/DejaVuSans.ttf"}) {
    auto* text = show(Text::create("Hello", font, 20));
    const std::function<void()> effects[] = {[&] { text->enableOutline(Color4B::RED, 4); },
                                             [&] { text->disableEffect(); }, [&] { text->enableGlow(Color4B::RED); }};
    for (const auto& change : effects) {
      change();
      frame();
      EXPECT_TRUE(labelOf(text)->getBoundingBox().equals({Vec2(), text->getContentSize()})) << font;
    }
    text->ignoreContentAdaptWithSize(false);
    text->setContentSize({200, 40});
    frame();
    text->enableOutline(Color4B::RED, 4);
    frame();
    EXPECT_EQ(1, labelOf(text)->getScaleY()) << "squeezed into a size of its own";
  }
}

TEST_F(TextTest, ItGrowsWhilePressed) {
  auto* text = show(Text::create("Hello", "Sans", 20));
  text->setTouchEnabled(true);
  text->setTouchScaleChangeEnabled(true);
  touchBegan(110, 110);
  EXPECT_EQ(1.5f, labelOf(text)->getScaleY());
  text->enableOutline(Color4B::RED, 2);
  frame();
  EXPECT_EQ(1.5f, labelOf(text)->getScaleY()) << "also when it is given an outline then";
  touchEnded(110, 110);
  EXPECT_EQ(1, labelOf(text)->getScaleY());
}

TEST_F(TextTest, ABitmapTextWaitsForItsFontAndIsScaledToItsSize) {
  auto* text = TextBMFont::create();
  text->setString("AB");
  EXPECT_EQ("AB", text->getString());
  EXPECT_EQ(0, text->getContentSize().width);
  text->setFntFile("label/small.fnt");
  EXPECT_EQ(30, text->getContentSize().height);
  text->ignoreContentAdaptWithSize(false);
  text->setContentSize({100, 90});
  show(text);
  EXPECT_TRUE(labelOf(text)->getBoundingBox().equals({0, 0, 100, 90}));
}

TEST_F(TextTest, AnAtlasTextCountsItsCellsFromTheFirstCharacter) {
  auto* text = show(TextAtlas::create("ca", "/nine", 10, 10, "a"));
  EXPECT_COLOR(ninth(2, 0), pixel(105, 105));
  EXPECT_COLOR(ninth(0, 0), pixel(115, 105));
  text->setString("abi");
  frame();
  EXPECT_TRUE(text->getContentSize().equals({30, 10}));
  EXPECT_COLOR(ninth(2, 2), pixel(125, 105));
}
