// The pieces of Lua in README.md, pasted one below the other, are a game that works.
#include "tests/support/GameTest.h"
#include "tests/support/pages.h"

namespace {

// All blocks become one chunk in page order, so a local declared in one block is still visible in
// the next.
std::string luaOf(const std::string& page) {
  std::string code;
  for (const std::string& block : luaBlocksOf(page)) code += block;
  return code;
}

using ReadmeTest = GameTest;

TEST_F(ReadmeTest, ItsPiecesOfLuaWorkWhenPasted) {
  useFilesOf("sample");
  const std::string visits = "return cc.UserDefault:getInstance():getIntegerForKey 'visits'";
  // The count may be left from earlier runs, so only its growth by one is tested.
  const int before = std::stoi(run(visits));
  // The helpers join the same chunk so that they reach lantern and clock even if these are locals
  // there.
  run(luaOf(REPOSITORY "/README.md") +
      "function lanternPlace() return lantern:getPosition() end "
      "function clockText() return clock:getString() end");
  frames(12, 0.25);
  EXPECT_EQ("2", run("return clockText()"));
  EXPECT_EQ(before + 1, std::stoi(run(visits)));
  EXPECT_EQ("true", run("return cc.SimpleAudioEngine:getInstance():isBackgroundMusicPlaying()"));

  touchBegan(300, 200);
  touchMoved(400, 250);
  const std::string place = run("local x, y = lanternPlace() return math.floor(x + 0.5), math.floor(y + 0.5)");
  EXPECT_EQ("400 250", place);
  EXPECT_EQ("", scripts.takeLog());
}

}  // namespace
