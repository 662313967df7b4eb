#include "engine/label/Label.h"

#include "engine/director/Director.h"
#include "engine/renderer/texture/Texture2D.h"
#include "engine/scene/core/Scene.h"
#include "engine/scene/sprite/Sprite.h"
#include "tests/support/EngineTest.h"

using namespace engine;

namespace {

class LabelLayoutTest : public EngineTest {
 protected:
  // Letters of 10 x 20 points for the characters from `first` on.
  Label* label(const std::string& text, unsigned width = 0, unsigned height = 0, int first = 0) {
    auto texture = RefPtr<Texture2D>::adopt(new Texture2D);
    texture->initWithData(nullptr, 0, PixelFormat::A8, 160, 320);
    Label* label = Label::createWithCharMap(texture, 10, 20, first);
    label->setDimensions(width, height);
    label->setString(text);
    return label;
  }
  static std::string shown(Label* label) {
    label->updateContent();
    std::string text = label->getDescription();
    return text.substr(text.find('\'') + 1, text.rfind('\'') - text.find('\'') - 1);
  }
  static Vec2 place(Label* label, int index) {  // lower left corner
    Sprite* letter = label->getLetter(index);
    return letter ? letter->getPosition() - Vec2(5, 10) : Vec2(-1, -1);
  }
};

}  // namespace

TEST_F(LabelLayoutTest, LongLinesBreakBetweenWords) {
  struct {
    const char* text;
    unsigned width;
    bool anywhere;
    const char* lines;
  } cases[] = {
      {"Hello world", 65, false, "Hello\nworld"},
      {"Hello world", 110, false, "Hello world"},
      {"Hello   world", 65, false, "Hello\nworld"},
      {"one two three", 70, false, "one two\nthree"},
      {"unbreakable", 50, false, "unbreakable"},
      {"an unbreakable word", 50, false, "an\nunbreakable\nword"},
      {"unbreakable", 50, true, "unbre\nakabl\ne"},
      {"ab cde", 30, true, "ab\ncde"},
      {"x", 5, true, "x"},
      {"xyz", 5, true, "x\ny\nz"},
      {"one two\nthree four", 50, false, "one\ntwo\nthree\nfour"},
      {"one\n\ntwo three", 50, false, "one\n\ntwo\nthree"},
      {"   unbreakable", 50, false, "unbreakable"},
  };
  for (auto& [text, width, anywhere, lines] : cases) {
    Label* wrapped = label(text, width);
    wrapped->setLineBreakWithoutSpace(anywhere);
    EXPECT_EQ(std::max(std::string_view(text).size(), std::string_view(lines).size()), wrapped->getStringLength())
        << text;
    EXPECT_EQ(lines, shown(wrapped)) << text;
    EXPECT_EQ(lines, shown(wrapped)) << "again: " << text;
  }
}

TEST_F(LabelLayoutTest, ALetterKeepsItsNumberWhereverLinesBreak) {
  // What a loop over all letters finds, with "_" for nil.
  auto letters = [](Label* label) {
    std::string found;
    for (int i = 0; i < label->getStringLength(); ++i) {
      Sprite* letter = label->getLetter(i);
      const Vec2 cell = letter ? letter->getTextureRect().origin : Vec2();
      found += letter ? char(cell.x / 10 + cell.y / 20 * 16) : '_';
    }
    return found;
  };
  struct {
    const char* text;
    unsigned width;
    bool anywhere;
    const char *wrapped, *whole;
  } cases[] = {
      {"one two", 40, false, "one_two", "one two"},
      {"one   two", 40, false, "one___two", "one   two"},
      {"unbreakable", 50, true, "unbreakable__", "unbreakable"},
      {"a\u2603b\nc de", 20, false, "a_b_c_de", "a_b_c de"},
  };
  for (auto& [text, width, anywhere, wrapped, whole] : cases) {
    Label* label = this->label(text, width);
    label->setLineBreakWithoutSpace(anywhere);
    EXPECT_EQ(wrapped, letters(label));
    const int last = int(std::string_view(whole).size()) - 1;
    const RefPtr<Sprite> held = label->getLetter(last);
    label->setWidth(0);
    EXPECT_EQ(whole, letters(label));
    EXPECT_EQ(held, label->getLetter(last)) << text;
  }
}

TEST_F(LabelLayoutTest, ChineseBreaksAfterEachCharacter) {
  for (auto [text, lines] : {std::pair("\u4e00\u4e01\u4e02\u4e03", "\u4e00\u4e01\u4e02\n\u4e03"),
                             {"\u4e00\u4e01\u4e02\u00a0\u4e03", "\u4e00\u4e01\u4e02\n\u4e03"}})
    EXPECT_EQ(lines, shown(label(text, 35, 0, 0x4e00))) << text;
}

TEST_F(LabelLayoutTest, NoLineBreaksAtABlankThatHoldsItsWordsTogether) {
  EXPECT_EQ("Dis\noui\u00a0!", shown(label("Dis oui\u00a0!", 75)));
  EXPECT_EQ("10\u00a0000\n\u00e9cus", shown(label("10\u00a0000 \u00e9cus", 75)));
  EXPECT_EQ("Dis\noui\u202f!", shown(label("Dis oui\u202f!", 75)));
}

TEST_F(LabelLayoutTest, ABlankThatTheFontLacksIsAsWideAsItsSpace) {
  const std::string font = "fonts/DejaVuSans.ttf";
  const Size spaced = Label::createWithTTF("a b", font, 20)->getContentSize();
  testing::internal::CaptureStdout();
  for (const std::string blank : {"\t", "\u202f", "\u3000"}) {
    EXPECT_EQ(Size(30, 20), label("a" + blank + "b", 0, 0, ' ')->getContentSize());
    EXPECT_EQ(spaced, Label::createWithTTF("a" + blank + "b", font, 20)->getContentSize());
  }
  EXPECT_EQ("", testing::internal::GetCapturedStdout());
  EXPECT_EQ(Size(20, 20), label("a\tb", 0, 0, 'a')->getContentSize());  // has no space either
}

TEST_F(LabelLayoutTest, LinesAreCounted) {
  for (auto [text, lines] : {std::pair("", 0), {"a", 1}, {"a\n", 1}, {"a\nb", 2}, {"\n\n", 2}})
    EXPECT_EQ(lines, label(text)->getStringNumLines()) << text;
  Label* uneven = label("a\nb\nc");
  uneven->setLineHeight(10.2f);
  EXPECT_TRUE(uneven->getLetter(4));
}

TEST_F(LabelLayoutTest, TheSizeIsThatOfTheTextOrTheBox) {
  EXPECT_EQ(Size(30, 40), label("abc\nd")->getContentSize());
  EXPECT_EQ(Size(100, 20), label("abc", 100)->getContentSize());
  EXPECT_EQ(Size(30, 70), label("abc", 0, 70)->getContentSize());
  Label* emptied = label("abc");
  EXPECT_EQ(Size(30, 20), emptied->getContentSize());
  emptied->setString("");
  EXPECT_EQ(Size(), emptied->getContentSize());
  Label* spaced = label("abc");
  spaced->setAdditionalKerning(5);
  EXPECT_EQ(Size(40, 20), spaced->getContentSize());
}

TEST_F(LabelLayoutTest, ACellIsAsLargeOnADenseScreen) {
  director->setContentScaleFactor(2);
  EXPECT_EQ(Size(20, 40), label("ab\nc", 0, 0, 'a')->getContentSize());
  EXPECT_EQ(Vec2(0, 0), place(label("ab\nc", 0, 0, 'a'), 3));
}

TEST_F(LabelLayoutTest, LinesAreAligned) {
  struct {
    TextHAlignment horizontal;
    TextVAlignment vertical;
    Vec2 first, last;
  } cases[] = {
      {TextHAlignment::LEFT, TextVAlignment::TOP, {0, 80}, {0, 60}},
      {TextHAlignment::CENTER, TextVAlignment::CENTER, {35, 50}, {45, 30}},
      {TextHAlignment::RIGHT, TextVAlignment::BOTTOM, {70, 20}, {90, 0}},
  };
  for (auto& [horizontal, vertical, first, last] : cases) {
    Label* aligned = label("abc\nd", 100, 100);
    aligned->setAlignment(horizontal, vertical);
    EXPECT_EQ(first, place(aligned, 0));
    EXPECT_EQ(last, place(aligned, 4));
  }
  Label* free = label("abc\nd");
  free->setAlignment(TextHAlignment::RIGHT);
  EXPECT_EQ(Vec2(20, 0), place(free, 4));
  for (const char* text : {"abc\r\nd", "abc\u2603\nd"}) {  // a line of a file from Windows, and a missing letter
    Label* ending = label(text, 100);
    ending->setAlignment(TextHAlignment::RIGHT);
    EXPECT_EQ(Vec2(70, 20), place(ending, 0)) << text;
  }
}

TEST_F(LabelLayoutTest, ABoxShowsWholeLinesOnly) {
  Label* full = label("a\nb\nc", 0, 50);
  EXPECT_EQ(Vec2(0, 10), place(full, 2));
  EXPECT_FALSE(full->getLetter(4));
}

TEST_F(LabelLayoutTest, TheBoxGoesBeforeTheLineWidth) {
  Label* wrapped = label("one two", 200);
  wrapped->setMaxLineWidth(40);
  EXPECT_EQ(1, wrapped->getStringNumLines());
  wrapped->setDimensions(0, 0);
  wrapped->setMaxLineWidth(40);
  EXPECT_EQ(2, wrapped->getStringNumLines());
}
