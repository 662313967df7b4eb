#include <gtest/gtest.h>

#include "engine/foundation/text/StringUtils.h"
#include "engine/foundation/text/base64.h"
#include "engine/foundation/text/geometryText.h"
#include "engine/foundation/text/utf.h"

using namespace engine;

TEST(StringUtils, FormatsAndCutsOnlyHugeTexts) {
  EXPECT_EQ(StringUtils::format("%d %s", 1, "two"), "1 two");
  EXPECT_EQ(StringUtils::format("%s", std::string(5000, 'x').c_str()), std::string(5000, 'x'));
  EXPECT_EQ(StringUtils::format("%s", std::string(200000, 'x').c_str()).size(), 102399u);
}

TEST(StringUtils, ConvertsWellFormedTextBothWays) {
  struct {
    std::string utf8;
    std::u16string utf16;
    int characters;
  } rows[] = {{"", u"", 0},
              {"abc", u"abc", 3},
              {"äöü", u"äöü", 3},
              {"\u0800\uD7FF\uE000\uFFFF", u"\u0800\uD7FF\uE000\uFFFF", 4},
              {"\xF0\x9F\x98\x80", u"\xD83D\xDE00", 1},
              {"\xF4\x8F\xBF\xBF", u"\xDBFF\xDFFF", 1}};
  for (auto& row : rows) {
    SCOPED_TRACE(row.utf8);
    std::u16string utf16 = u"old";
    std::string utf8 = "old";
    EXPECT_TRUE(StringUtils::convertUtf8ToUtf16(row.utf8, utf16));
    EXPECT_EQ(utf16, row.utf16);
    EXPECT_TRUE(StringUtils::convertUtf16ToUtf8(row.utf16, utf8));
    EXPECT_EQ(utf8, row.utf8);
    EXPECT_EQ(StringUtils::countUtf8Characters(row.utf8), row.characters);
  }
}

TEST(StringUtils, RefusesWhatIsNotWellFormed) {
  for (const char* text :
       {"\xC0\x80", "\xC1\xBF", "\xED\xA0\x80", "\xE0\x9F\xBF", "\xF0\x8F\xBF\xBF", "\xF4\x90\x80\x80",
        "\xF5\x80\x80\x80", "\xF8\x88\x80\x80\x80", "a\x80", "a\xE2\x82", "\xFF"}) {
    std::u16string out = u"old";
    EXPECT_FALSE(StringUtils::convertUtf8ToUtf16(text, out)) << text;
    EXPECT_EQ(out, u"old");
    EXPECT_EQ(StringUtils::countUtf8Characters(text), 0);
  }
  for (std::u16string text : {u"a\xD800", u"\xD800 ", u"\xDC00", u"\xD800\xD800"}) {
    std::string out = "old";
    EXPECT_FALSE(StringUtils::convertUtf16ToUtf8(text, out));
    EXPECT_EQ(out, "");
  }
}

TEST(StringUtils, ReadsByteOrderMarksAndStopsAtZero) {
  std::string out;
  EXPECT_TRUE(StringUtils::convertUtf16ToUtf8(u"\xFEFFz", out));
  EXPECT_EQ(out, "z");
  EXPECT_TRUE(StringUtils::convertUtf16ToUtf8(u"\xFFFE\x7A00", out));
  EXPECT_EQ(out, "z");
  std::u16string utf16;
  EXPECT_TRUE(StringUtils::convertUtf8ToUtf16(std::string("a\0b", 3), utf16));
  EXPECT_EQ(utf16, u"a");
}

TEST(StringUtils, TrimsOnlyTrailingSpaces) {
  std::vector<char16_t> text{u' ', u'a', u'b', 0x3000, u' '};
  EXPECT_EQ(StringUtils::lastIndexNotEqual(text, u' '), 3);
  StringUtils::trimTrailingUnicodeSpaces(text);
  EXPECT_EQ(text, (std::vector<char16_t>{u' ', u'a', u'b'}));
  EXPECT_EQ(StringUtils::lastIndexNotEqual({u'a', u'a'}, u'a'), -1);
  EXPECT_TRUE(StringUtils::isCjkCharacter(u'\u4E2D'));
  EXPECT_FALSE(StringUtils::isCjkCharacter(u'a'));
}

TEST(Base64, DecodesWholeGroupsAndPaddedOnes) {
  struct {
    const char *text, *bytes;
  } rows[] = {{"", ""},           {"YWJj", "abc"},          {"YQ==", "a"},
              {"YWI=", "ab"},     {"YWJjZG", "abc"},        {"YW Jj\n", "abc"},
              {"YWI=xxxx", "ab"}, {"+/+/", "\xFB\xFF\xBF"}, {"=", ""}};
  for (auto& row : rows) {
    Data data = base64Decode(row.text);
    EXPECT_NE(data.getBytes(), nullptr);
    EXPECT_EQ(std::string(reinterpret_cast<char*>(data.getBytes()), std::size_t(data.getSize())), row.bytes)
        << row.text;
  }
  EXPECT_EQ(base64Decode("YWJjZ=").getBytes(), nullptr);
}

TEST(GeometryText, ReadsExactBracesOnly) {
  struct {
    const char* text;
    Vec2 point;
  } points[] = {{"{3,4}", {3, 4}}, {"x{ -1.5 , 2e1}y", {-1.5f, 20}},
                {"", {}},          {"{1,2,3}", {}},
                {"{,2}", {}},      {"{1,}", {}},
                {"3,4", {}},       {"{{3,4}}", {}},
                {"}3,4{", {}},     {"{34}", {}}};
  for (auto& row : points) EXPECT_EQ(pointFromText(row.text), row.point) << row.text;
  EXPECT_EQ(sizeFromText("{3,4}"), Size(3, 4));

  struct {
    const char* text;
    Rect rect;
  } rects[] = {{"{{1,2},{3,4}}", {1, 2, 3, 4}},
               {"{{1,2}, {3,4}}", {1, 2, 3, 4}},
               {"{{1,2},{3,4}", {}},
               {"{{1,2}{3,4}}", {}},
               {"{{1,2},{3}}", {}},
               {"", {}},
               {"}}}{", {}},
               {"{1,2}}}", {}}};
  for (auto& row : rects) EXPECT_EQ(rectFromText(row.text), row.rect) << row.text;
}

TEST(Utf, AConversionStopsBeforeTheCharacterThatItCannotTake) {
  using enum ConversionResult;
  const struct {
    std::string_view utf8;
    int room;
    ConversionResult result;
    int taken;
    std::u16string written;
  } cases[] = {
      {"aä€😀", 5, DONE, 10, u"aä€😀"},           {"a😀", 2, TARGET_FULL, 1, u"a"},
      {"a\xE2\x82", 5, SOURCE_CUT, 1, u"a"},    {"a\x80", 5, ILLEGAL, 1, u"a"},
      {"\xC0\xAF", 5, ILLEGAL, 0, u""},         {"\xED\xA0\x80", 5, ILLEGAL, 0, u""},
      {"\xF4\x90\x80\x80", 5, ILLEGAL, 0, u""}, {"\xF8\x88\x80\x80\x80", 5, ILLEGAL, 0, u""},
  };
  for (const auto& row : cases) {
    char16_t units[5], *target = units;
    const char *source = row.utf8.data(), *end = source + row.utf8.size();
    EXPECT_EQ(row.result, utf8ToUtf16(source, end, target, units + row.room)) << row.utf8;
    EXPECT_EQ(row.taken, source - row.utf8.data()) << row.utf8;
    EXPECT_EQ(row.written, std::u16string(units, target)) << row.utf8;
    EXPECT_EQ(row.result == DONE || row.result == TARGET_FULL, isLegalUtf8Text(source, end)) << row.utf8;
  }
  EXPECT_TRUE(isLegalUtf8Sequence("€", 3));
  EXPECT_FALSE(isLegalUtf8Sequence("€", 2) || isLegalUtf8Sequence("ab", 2));
}

TEST(Utf, HalfASurrogatePairPassesOnlyLeniently) {
  const char16_t units[] = {0xD83D, 'a'}, *source = units;
  char bytes[4], *target = bytes;
  EXPECT_EQ(ConversionResult::SOURCE_CUT, utf16ToUtf8(source, units + 1, target, bytes + 4, ConversionFlags::LENIENT));
  EXPECT_EQ(ConversionResult::ILLEGAL, utf16ToUtf8(source, units + 2, target, bytes + 4));
  EXPECT_EQ(ConversionResult::DONE, utf16ToUtf8(source, units + 2, target, bytes + 4, ConversionFlags::LENIENT));
  EXPECT_EQ("\xED\xA0\xBD" + std::string("a"), std::string(bytes, target));
}

TEST(Utf, AWholeTextBecomesWideOrTellsWhereItGoesWrong) {
  char32_t wide[6];
  char* target = reinterpret_cast<char*>(wide);
  const char *fault = nullptr, *broken = "ab\xFF";
  EXPECT_FALSE(utf8ToWide(1, broken, target, fault));
  EXPECT_EQ(broken + 2, fault);
  ASSERT_TRUE(utf8ToWide(4, "ä😀", target, fault));
  EXPECT_EQ(U"ä😀", std::u32string(wide, reinterpret_cast<char32_t*>(target)));
}
