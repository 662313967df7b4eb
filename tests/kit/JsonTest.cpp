#include <gtest/gtest.h>

#include "kit/json.h"
#include "tests/support/damage.h"

using namespace kit;

namespace {

std::string nested(int levels) { return std::string(levels, '[') + std::string(levels, ']'); }

TEST(JsonTest, ABrokenTextIsToldWithLineAndReasonAndLeavesNothingBehind) {
  const std::pair<std::string, const char*> cases[] = {
      {"", "line 1: The document is empty."},
      {"{\n\"a\": 1\n\"b\": 2}", "line 3: Missing a comma or '}' after an object member."},
      {nested(513), "line 1: More than 512 levels."},
      {std::string(2'000'000, '['), "line 1: More than 512 levels."},
      {"[1e5,\n9e308]", "line 2: A number out of range."},
      {"-123456789012345678901E+300", "line 1: A number out of range."},
      {"[1e-5, 1e00000000000000308999]", "line 1: A number out of range."},
      {"[0e+-1]", "line 1: Miss exponent in number."},
  };
  for (const auto& [text, complaint] : cases) {
    json::Document document;
    ASSERT_FALSE(json::parse("[1]", document));
    EXPECT_EQ(complaint, json::parse(text, document));
    EXPECT_TRUE(document.IsNull());
  }
}

TEST(JsonTest, AByteOrderMarkAndBracketsInsideTextsAreNoFault) {
  json::Document document;
  for (const std::string& text : {std::string("\xEF\xBB\xBF[]"), nested(512), "[\"\\\"" + nested(600) + "\"]"})
    EXPECT_EQ(std::nullopt, json::parse(text, document));
}

TEST(JsonTest, GettersAnswerNothingForOtherKindsAndNumbersThatDoNotFit) {
  json::Document document;
  ASSERT_FALSE(json::parse(R"({"whole": 3.0, "half": 3.5, "huge": 1e39, "text": "a\u0000b", "list": [1]})", document));
  const auto at = [&](const char* name) -> auto& { return json::member(document, name); };
  EXPECT_EQ(3, json::integer(at("whole")));
  EXPECT_EQ(3.5f, json::finiteFloat(at("half")));
  EXPECT_FALSE(json::integer(at("half")) || json::integer(at("huge")) || json::finiteFloat(at("huge")));
  EXPECT_EQ(std::string_view("a\0b", 3), json::text(at("text")));
  EXPECT_FALSE(json::number(at("text")) || json::text(at("absent")) || json::boolean(at("whole")));
  EXPECT_TRUE(json::member(at("list"), "inner").IsNull());
  EXPECT_TRUE(json::items(document).empty());
  ASSERT_FALSE(json::parse("[1.797693134862315e+308, -2.5E-300, 1e05, \"9e999\"]", document));
  EXPECT_EQ(1.797693134862315e+308, json::number(json::items(document)[0]));
}

TEST(JsonTest, NumbersWithoutAFloatSoSmallAreZero) {
  for (const std::string number : {"1e-400", "-12.5E-1000", "0e999", "0.0E+310", "0.00e+00", "0e9", "1e-99999999999999",
                                   "0.0000000001e-2147483639", "0.0000000000e-2147483639"}) {
    json::Document document;
    EXPECT_EQ(std::nullopt, json::parse("{\"a\": [" + number + ", 2e1]}", document)) << number;
    const auto items = json::items(json::member(document, "a"));
    ASSERT_EQ(2u, items.size());
    EXPECT_EQ(0, json::number(items[0])) << number;
    EXPECT_EQ(20, json::number(items[1]));
  }
}

TEST(JsonTest, DamagedTextsGiveADocumentOrAComplaint) {
  const std::string text = R"({"a": [1, -2.5e-300, true, null, "\u00e9\n"], "b": {"c": {}}})";
  damage({text.begin(), text.end()}, [](const std::vector<std::uint8_t>& bytes) {
    json::Document document;
    EXPECT_TRUE(!json::parse(bytes, document) || document.IsNull());
  });
}

}  // namespace
