// The sample game is played by hand: the lantern is led to fireflies, and left to the moths.
#include "engine/platform/files/FileUtils.h"
#include "tests/support/ScriptTest.h"

namespace {

class SampleTest : public ScriptTest {
 protected:
  SampleTest() {
    engine::FileUtils::getInstance()->addSearchPath(REPOSITORY "/sample");
    run("require 'main' game = cc.Director:getInstance()");
    frames(2);
    run("for _, part in ipairs(game:getRunningScene():getChildren()) do"
        "  if part.goal then lantern = part elseif part.catch then swarm = part elseif part.points then score = part "
        "end "
        "end");
  }
  double number(const std::string& expression) { return std::stod(run("return " + expression)); }
};

TEST_F(SampleTest, FirefliesThatTheLanternReachesAreWorthPoints) {
  touchBegan(480, 300);
  for (int i = 0; i < 500 && number("score.points") < 3; ++i) {
    run("firefly = swarm:getChildren()[1]");
    touchMoved(float(number("firefly:getPositionX()")), float(number("firefly:getPositionY()")) - 40);
    frame(0.02);
  }
  EXPECT_LE(3, number("score.points"));
}

TEST_F(SampleTest, AMothAtTheFlameEndsTheGameAndATouchBeginsAnother) {
  tap(480, 300);
  const std::string hint =
      "(function() for _, part in ipairs(game:getRunningScene():getChildren()) do"
      "  if part.getString and part:getString():find 'light it again' then return true end"
      " end return false end)()";
  for (int i = 0; i < 600 && run("return " + hint) == "false"; ++i) frame(0.1);
  EXPECT_EQ("true", run("return " + hint));
  frames(10, 0.1);
  tap(480, 300);
  frames(20, 0.1);
  EXPECT_EQ("false", run("return " + hint));
}

}  // namespace
