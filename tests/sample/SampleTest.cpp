// The sample game is played by hand: words of its menus are touched, the lantern is led to fireflies and left to moths.
#include "engine/audio/simple/SimpleAudioEngine.h"
#include "engine/platform/files/FileUtils.h"
#include "kit/sound.h"
#include "tests/support/ScriptTest.h"

namespace {

class SampleTest : public ScriptTest {
 protected:
  SampleTest() {
    kit::AudioOutput::shared().useLoopback(44100);
    engine::FileUtils::getInstance()->addSearchPath(REPOSITORY "/sample");
    run(R"(
      require 'main'
      math.randomseed(1)  -- the game goes by the clock, and one night in many brings two fireflies in one frame
      local function search(node, matches)
        if matches(node) then return node end
        for _, child in ipairs(node:getChildren()) do
          local found = search(child, matches)
          if found then return found end
        end
      end
      function part(matches) return search(cc.Director:getInstance():getRunningScene(), matches) end
      function word(text) return part(function(node) return node.getString and node:getString() == text end) end)");
    frames(2);
  }
  ~SampleTest() override {
    simpleaudio::SimpleAudioEngine::end();
    kit::AudioOutput::shared().close();
  }

  double number(const std::string& expression) { return std::stod(run("return " + expression)); }
  bool shows(const std::string& text) { return run("return word '" + text + "' ~= nil") == "true"; }
  void touch(const std::string& text) {
    ASSERT_TRUE(shows(text)) << text;
    run("place = word('" + text + "'):convertToWorldSpace {x = 5, y = 5}");
    tap(float(number("place.x")), float(number("place.y")));
    frames(10, 0.1);  // the next scene fades in
  }
  void startPlaying() {
    touch("Play");
    run("lantern = part(function(node) return node.goal end)"
        "swarm = part(function(node) return node.catch end)"
        "score = part(function(node) return node.points end)");
  }
  void leadToAFirefly() {
    run("firefly = swarm:getChildren()[1]");
    touchBegan(float(number("firefly:getPositionX()")), float(number("firefly:getPositionY()")) - 30);
    frame(0.02);
    touchEnded(0, 0);
  }
};

TEST_F(SampleTest, FirefliesThatTheLanternReachesCircleAroundItAndAreWorthPoints) {
  startPlaying();
  for (int i = 0; i < 1000 && number("lantern.gathered") < 3; ++i) leadToAFirefly();
  EXPECT_EQ(3, number("lantern.gathered"));
  EXPECT_LE(3, number("score.points"));
}

TEST_F(SampleTest, MothsPutOutALanternThatStandsStillAndItCanBeLitAgain) {
  startPlaying();
  frames(100, 0.1);
  EXPECT_FALSE(shows("Light it again")) << "they wait for the first firefly";
  while (number("score.points") == 0) leadToAFirefly();
  for (int i = 0; i < 1200 && !shows("Light it again"); ++i) frame(0.05);
  EXPECT_LT(0, number("cc.UserDefault:getInstance():getIntegerForKey 'best'"));
  frames(10, 0.1);
  touch("Light it again");
  EXPECT_TRUE(shows("0"));
}

TEST_F(SampleTest, ThePlayerSeesTheFirstError) {
  for (const char* code : {"error('first', 0)", "error('second', 0)"}) scripts.engine->executeString(code);
  EXPECT_EQ("Something went wrong:\nfirst",
            run("return cc.Director:getInstance():getNotificationNode():getChildren()[1]:getString()"));
}

TEST_F(SampleTest, WhoeverSwitchesTheSoundOffFindsItOffNextTime) {
  const std::string playing = "return cc.SimpleAudioEngine:getInstance():isBackgroundMusicPlaying()";
  EXPECT_EQ("true", run(playing));
  touch("Sound on");
  EXPECT_EQ("false", run(playing));
  EXPECT_EQ("false", run("return cc.UserDefault:getInstance():getBoolForKey('sound', true)"));
  touch("Sound off");
  EXPECT_EQ("true", run(playing));
}

}  // namespace
