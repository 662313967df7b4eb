// The Lua files that authors copy into their games: numbers.lua and json.lua.
#include "engine/events/EventKeyboard.h"
#include "tests/support/GameTest.h"

namespace {

class CopiedFilesTest : public GameTest {
 protected:
  CopiedFilesTest() {
    useFilesOf("examples/network");
    run("numbers, json = require 'numbers', require 'json'");
  }
  std::string read(const std::string& text) {  // written again, or what is wrong with it
    return run("local value, problem = json.read [==[" + text + "]==] return problem or json.write(value)");
  }
};

TEST_F(CopiedFilesTest, NumbersHaveNamesAndAMisspeltOneIsAnError) {
  EXPECT_EQ(std::to_string(int(engine::EventKeyboard::KeyCode::F12)), run("return numbers.Key.F12"));
  EXPECT_EQ("119 49 32 7",
            run("local Key = numbers.Key return table.concat({Key.W, Key['1'], Key.SPACE, Key.ESCAPE}, ' ')"));
  EXPECT_NE(error("local pressed = numbers.Event.KEY_PRESED").find("Event has no KEY_PRESED"), std::string::npos);
  EXPECT_NE(error("local keys = numbers.Keys").find("numbers.lua has no Keys"), std::string::npos);
}

TEST_F(CopiedFilesTest, JsonIsReadAndWrittenAgain) {
  const char* cases[][2] = {
      {R"( {"b" : [1, 2.5, -3e2, {}], "a": null, "c": []} )", R"({"a":null,"b":[1,2.5,-300,{}],"c":[]})"},
      {R"([true, false, 0.1, 9007199254740991, 0.30000000000000004])",
       R"([true,false,0.1,9007199254740991,0.30000000000000004])"},
      {R"("\u00e9\u20AC\ud83d\uDE00 \/\"\\\n\u0000")", "\"é€😀 /\\\"\\\\\\n\\u0000\""},
      {"false", "false"},
  };
  for (const auto& [text, again] : cases) EXPECT_EQ(again, read(text)) << text;
}

TEST_F(CopiedFilesTest, BrokenJsonNamesThePlaceOfItsMistake) {
  const char* cases[][2] = {
      {"", "line 1, column 1: a value is missing"},
      {"{\"a\": 1,\n \"b\" 2}", "line 2, column 6: a colon is missing"},
      {"[1 2]", "line 1, column 4: a comma or ] is missing"},
      {"[1,]", "line 1, column 4: a value is missing"},
      {"{a: 1}", "line 1, column 2: a name in quotes is missing"},
      {"01", "line 1, column 2: the text goes on behind the value"},
      {"\"a", "line 1, column 3: a text does not end"},
      {R"("\x")", "line 1, column 4: no such letter can follow a backslash"},
      {R"("\ud83d!")", "line 1, column 8: half a character is missing"},
  };
  for (const auto& [text, problem] : cases) EXPECT_EQ(problem, read(text)) << text;
  EXPECT_NE(run("return select(2, json.read(('['):rep(1e6)))").find("overflow"), std::string::npos);
}

TEST_F(CopiedFilesTest, WhatJsonCannotSayIsNotWritten) {
  const char* values[] = {"print",
                          "0 / 0",
                          "math.huge",
                          "nil",
                          "{1, nil, 3}",
                          "{1, x = 2}",
                          "{[5] = 'x'}",
                          "'\\255'",
                          "{{scene = scene}}",
                          "(function() local loop = {} loop.loop = loop return loop end)()"};
  for (const std::string value : values)
    EXPECT_NE(error("json.write(" + value + ")").find("JSON has"), std::string::npos) << value;
  EXPECT_EQ("[{},{}]", run("local once = {} return json.write {once, once}"));
}

}  // namespace
