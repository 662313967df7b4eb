/*
 * Checks how key-frame animations of an editor file are read, eased, played, jumped to and
 * stopped. The fixture puts a small widget tree in the scene, registers actions for it from JSON
 * text in either encoding, and leaves the action under test in the Lua global go. The completion
 * function counts in the Lua global ends. A test therefore reads first, plays next, lets frames
 * pass, and then compares the count, the playing flag and the place of the widget.
 */
#include "engine/editor/studio/ui-actions/ActionObject.h"

#include "engine/actions/EaseActions.h"
#include "engine/editor/studio/formats/JsonFile.h"
#include "engine/editor/studio/ui-actions/ActionManagerEx.h"
#include "engine/scene/core/Scene.h"
#include "engine/ui/Widget.h"
#include "tests/support/EditorFiles.h"
#include "tests/support/ScriptTest.h"
#include "tests/support/binaryJson.h"

using namespace engine;
using namespace studio;

namespace {

// To x = 100 in one second, and on to 500 in two more.
const std::string walk = R"({"frameid": 0, "positionx": 0, "positiony": 5},
  {"frameid": 10, "positionx": 100, "positiony": 5}, {"frameid": 30, "positionx": 500, "positiony": 5})";

class ActionObjectTest : public ScriptTest {
 protected:
  ActionObjectTest() {
    root->addChild(widget);
    widget->setActionTag(7);
    scene->addChild(root, 0, "root");
  }

  // The action "go" of "ui/Panel.json", which scripts find in `go`.
  ActionObject* read(const std::string& records, const std::string& settings = R"("unittime": 0.1)",
                     JsonFile::Encoding encoding = JsonFile::TEXT) {
    // Tag 99 matches no widget here and the second "go" has no nodes, so a read also has to pass
    // over an unmatched tag and a repeated name. Lookups must yield the first "go", the one with
    // key frames.
    const std::string text = R"({"actionlist": [{"name": "go", "actionnodelist": [{"ActionTag": 99},
      {"ActionTag": 7, "actionframelist": [)" +
                             records + "]}], " + settings + R"(}, {"name": "go"}, {"name": "idle"}]})";
    if (encoding == JsonFile::TEXT)
      files.write("animation", text);
    else
      files.write("animation", binaryJson(text));
    ActionManagerEx::getInstance()->read("ui/Panel.json", JsonFile("animation", encoding).root(), root);
    run("manager = ccs.ActionManagerEx:getInstance() go = manager:getActionByName('Panel.json', 'go') ends = 0");
    // The lookup goes by the file's name without its folder, so "elsewhere/Panel.json" finds what
    // was read from "ui/Panel.json".
    return ActionManagerEx::getInstance()->getActionByName("elsewhere/Panel.json", "go");
  }

  // The count rises before the given code runs, so code that releases the action still leaves its
  // completion counted.
  void playThen(const std::string& code) {
    run("manager:playActionByName('Panel.json', 'go', cc.CallFunc:create(function() ends = ends + 1 " + code +
        " end))");
  }

  EditorFiles files;
  // Neither pointer owns its widget: the scene holds root and root holds widget, so both go empty
  // once root leaves the scene.
  WeakPtr<ui::Widget> root = ui::Widget::create();
  WeakPtr<ui::Widget> widget = ui::Widget::create();
};

}  // namespace

// Numbers on either side of the known range, here -2 and 31, must give a straight line, while -1
// takes its curve from the parameters.
TEST_F(ActionObjectTest, FramesEaseByTheirNumber) {
  const std::pair<int, float (*)(float)> cases[] = {
      {-2, [](float time) { return time; }},
      {-1, [](float time) { return TweenFunction::cubicBezier(0.1f, 0.9f, 0, 0, time); }},
      {0, [](float time) { return time; }},
      {1, TweenFunction::sineEaseIn},
      {5, TweenFunction::quadEaseOut},
      {11, TweenFunction::quartEaseOut},
      {18, TweenFunction::expoEaseInOut},
      {23, [](float time) { return TweenFunction::elasticEaseOut(time, 0.3f); }},
      {30, TweenFunction::bounceEaseInOut},
      {31, [](float time) { return time; }},
  };
  for (const auto& [number, curve] : cases) {
    ActionMoveFrame key;
    key.setPosition({100, 0});
    key.setEasingType(ActionFrame::Easing(number));
    key.setEasingParameter({1, 1, 1, 1});
    // The second call replaces the first as a whole: the curve expected for -1 has 0, not 1, as
    // its last two numbers.
    key.setEasingParameter({0.1f, 0.9f});
    widget->setPositionX(0);
    ActionInterval* action = key.getAction(2);
    action->startWithTarget(widget);
    // This is the share of the duration, not seconds, so without easing x is 100 * 0.3 = 30
    // whatever duration the action got.
    action->update(0.3f);
    EXPECT_NEAR(100 * curve(0.3f), widget->getPositionX(), 0.01) << number;
  }
}

// A turn by a difference needs a rotation frame to start from. With no frame, or with one of
// another kind, the action turns to the absolute angle. The base class makes no action and logs
// that.
TEST_F(ActionObjectTest, ARotationFrameTurnsByTheDifferenceOnlyFromAnotherOne) {
  EXPECT_EQ("cc.RotateBy cc.RotateTo cc.RotateTo nil", run(R"(
    local key = ccs.ActionRotationFrame:new()
    return tolua.type(key:getAction(1, ccs.ActionRotationFrame:new())), tolua.type(key:getAction(1)),
      tolua.type(key:getAction(1, ccs.ActionFadeFrame:new())), ccs.ActionFrame:new():getAction(1))"));
  EXPECT_EQ("Need a definition of <getAction> for ActionFrame", scripts.takeLog());
}

TEST_F(ActionObjectTest, EveryPropertyOfARecordTakesItsIndexAndEasingInBothEncodings) {
  for (const auto encoding : {JsonFile::TEXT, JsonFile::BINARY}) {
    ActionObject* action = read(R"(
      {"colorb": 0, "colorg": 0, "colorr": 0, "frameid": 5, "opacity": 0, "positionx": 0, "positiony": 0,
       "rotation": 30, "scalex": 1, "scaley": 1, "tweenType": 0},
      {"colorb": 40, "colorg": 80, "colorr": 456, "frameid": 25, "opacity": 100, "positionx": 400, "positiony": 40,
       "rotation": 430, "scalex": 5, "scaley": 9, "tweenType": 4})",
                                R"("loop": true, "unittime": 0.5)", encoding);
    EXPECT_TRUE(action->getLoop());
    // The total runs from the first key frame to the last: (25 - 5) * 0.5 = 10, without the five
    // frames before the first.
    EXPECT_EQ(10, action->getTotalTime());
    // At 0.5 s a frame, 7.5 s is frame 15, midway between 5 and 25. Easing 4 squares 0.5 to 0.25,
    // so the rotation is 30 + 400 * 0.25 = 130.
    action->updateToFrameByTime(7.5f);  // half the time is a quarter of the way
    EXPECT_EQ(Vec2(100, 10), widget->getPosition());
    EXPECT_EQ(Vec2(2, 3), Vec2(widget->getScaleX(), widget->getScaleY()));
    EXPECT_EQ(130, widget->getRotation());
    EXPECT_EQ(25, widget->getOpacity());
    // Red 456 does not fit in a byte and becomes 200, a quarter of which is 50.
    EXPECT_EQ(Color3B(50, 20, 10), widget->getColor());
  }
}

// In binary a lone positiony makes a position with x = 0, but a lone scalex leaves the scale
// alone. In text it is the other way round: scalex brings scaley = 0, and the position stays.
// Missing colours are 255 in binary and 0 in text.
TEST_F(ActionObjectTest, TheEncodingsDifferInWhatIsMissing) {
  const std::string record = R"({"colorr": 10, "scalex": 2, "positiony": 3})";
  ActionObject* action = read(record, R"("loop": false)", JsonFile::BINARY);
  action->updateToFrameByTime(0);
  EXPECT_EQ(0.1f, action->getUnitTime());
  EXPECT_EQ(Color3B(10, 255, 255), widget->getColor());
  EXPECT_EQ(Vec2(1, 1), Vec2(widget->getScaleX(), widget->getScaleY()));
  EXPECT_EQ(Vec2(0, 3), widget->getPosition());

  // Away from (0, 3), the place the binary file gave, an untouched position can be told from one
  // that was set.
  widget->setPosition(8, 8);
  action = read(record, R"("loop": false)");
  action->updateToFrameByTime(0);
  EXPECT_EQ(0, action->getUnitTime());
  EXPECT_EQ(Color3B(10, 0, 0), widget->getColor());
  EXPECT_EQ(Vec2(2, 0), Vec2(widget->getScaleX(), widget->getScaleY()));
  EXPECT_EQ(Vec2(8, 8), widget->getPosition());
}

TEST_F(ActionObjectTest, AJumpOutsideTheKeyFramesShowsTheFirstOrChangesNothing) {
  ActionNode node;
  node.read(JsonFile("", R"({"ActionTag": 7, "actionframelist": [)" + walk + "]}").root(), root);
  // The order matters: x = 200 at time 9 is what the case before left. Time 1.5 is frame 15 at 0.1
  // s a frame, so x = 100 + 400 * 5 / 20 = 200.
  const struct {
    float time, x;
    bool found;
  } cases[] = {{1.5f, 200, true}, {9, 200, false}, {-1, 0, false}, {1, 100, true}};
  for (const auto& each : cases) {
    EXPECT_EQ(each.found, node.updateActionToTimeLine(each.time)) << each.time;
    EXPECT_NEAR(each.x, widget->getPositionX(), 0.01) << each.time;
  }
}

TEST_F(ActionObjectTest, PlaysItsSpansAndCompletesOnce) {
  ActionObject* action = read(walk);
  playThen("");
  EXPECT_EQ(Vec2(0, 5), widget->getPosition());
  // The first frame only starts the sequence, so five frames reach 2 s, halfway through the second
  // span: 100 + 400 / 2 = 300.
  frames(5, 0.5);
  EXPECT_NEAR(300, widget->getPositionX(), 0.01);
  EXPECT_TRUE(action->isPlaying());
  frames(10, 0.5);
  EXPECT_NEAR(500, widget->getPositionX(), 0.01);
  EXPECT_EQ("1 false", run("return ends, go:isPlaying()"));
}

TEST_F(ActionObjectTest, WhatTheCompletionFunctionAsksForHolds) {
  const struct {
    const char *loop, *code, *outcome;
  } cases[] = {
      {"true", "", "2 true"},
      {"true", "go:stop()", "1 false"},
      {"true", "go:pause()", "1 false"},
      {"false", "go:play()", "2 true"},
      {"false", "go:play(cc.CallFunc:create(function() ends = ends + 10 end))", "11 false"},
      {"true", "manager:releaseActions()", "1 false"},
      {"true", "ccs.ActionManagerEx:destroyInstance()", "1 false"},
  };
  for (const auto& each : cases) {
    read(walk, R"("unittime": 0.1, "loop": )" + std::string(each.loop));
    playThen(each.code);
    // A run takes 3 s, and 17 frames cover at most 8.5 s, so a repeating action completes twice
    // and is in its third run. A plain go:play() keeps the completion function, while a new one
    // replaces it: 1 + 10 = 11.
    frames(17, 0.5);
    // Releasing the actions or destroying the manager leaves go without its object, so that is
    // asked before a method is called on it.
    EXPECT_EQ(each.outcome, run("return ends, not tolua.isnull(go) and go:isPlaying()")) << each.code;
  }
}

// Two frames bring x to 50, and ten more must not move it or complete anything. Reading the same
// file again has to stop the old action too, though the manager then holds a new one.
TEST_F(ActionObjectTest, NoSequenceIsLeftRunning) {
  const std::function<void()> cases[] = {
      [&] { run("go:stop()"); },
      [&] { run("go:setUnitTime(0.2) go:stop()"); },
      [&] { run("manager:releaseActions()"); },
      [&] { read(walk); },
  };
  for (const auto& end : cases) {
    read(walk);
    playThen("");
    frames(2, 0.5);
    end();
    frames(10, 0.5);
    EXPECT_NEAR(50, widget->getPositionX(), 0.01);
    EXPECT_EQ("0", run("return ends"));
  }
}

TEST_F(ActionObjectTest, StopsWithoutCompletingWhenItsWidgetsHaveGone) {
  read(walk, R"("unittime": 0.1, "loop": true)");
  playThen("");
  frames(2);
  root->removeFromParent();
  frames(2);
  ASSERT_FALSE(widget);
  EXPECT_EQ("0 false", run("return ends, go:isPlaying()"));
  // With its widgets destroyed the action must ignore jumps, a new unit time and a new start, and
  // neither play nor complete.
  run("go:updateToFrameByTime(1) go:setUnitTime(1) go:play()");
  frames(3);
  EXPECT_EQ("0 false", run("return ends, go:isPlaying()"));

  // One that never had any ends as usual.
  run("manager:playActionByName('Panel.json', 'idle', cc.CallFunc:create(function() ends = ends + 1 end))");
  frames(3);
  EXPECT_EQ("1 nil nil", run(R"(
    return ends, manager:playActionByName('Panel.json', 'Go'), manager:getActionByName('Panel', 'go'))"));
}
