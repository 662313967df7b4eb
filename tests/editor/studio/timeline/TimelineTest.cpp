/*
 * Plays timelines built by hand and checks the values they set, the key frames they tell and what
 * a callback may do in the middle of a step. events makes a timeline that only tells its frames,
 * way one that moves the node along x, and both join the fixture's action, which runs at 60 frames
 * a second. What is heard gathers in told, in order. Where way goes from 0 at 0 to 60 at 60, x is
 * simply the number of the frame shown.
 */
#include "engine/editor/studio/timeline/ActionTimeline.h"
#include "engine/editor/studio/timeline/ActionTimelineData.h"
#include "engine/editor/studio/timeline/KeyFrames.h"
#include "engine/scene/core/Scene.h"
#include "tests/support/ScriptTest.h"

using namespace engine;
using namespace studio::timeline;

namespace {

class TimelineTest : public ScriptTest {
 protected:
  TimelineTest() {
    scene->addChild(node);
    // Neither events nor way sets an action tag, so the node carries 0 to be found by their
    // timelines.
    node->setUserObject(ActionTimelineData::create(0));
    action->setDuration(60);
    action->setFrameEventCallFunc([this](Frame* frame) {
      told += std::to_string(frame->getFrameIndex()) + " ";
      // exchange empties onEvent before the call, so an event that the function itself sets off
      // does not run it again.
      if (onEvent) std::exchange(onEvent, nullptr)();
    });
  }

  Timeline* events(std::vector<unsigned> indexes) {
    Timeline* timeline = Timeline::create();
    for (unsigned index : indexes) {
      Frame* frame = EventFrame::create();
      frame->setFrameIndex(index);
      timeline->addFrame(frame);
    }
    action->addTimeline(timeline);
    return timeline;
  }

  Timeline* way(std::vector<std::pair<unsigned, float>> stations) {
    Timeline* timeline = Timeline::create();
    for (const auto& [index, x] : stations) {
      PositionFrame* frame = PositionFrame::create();
      frame->setFrameIndex(index);
      frame->setX(x);
      timeline->addFrame(frame);
    }
    // With its node set here, the timeline can be moved directly, without running the action.
    timeline->setNode(node);
    action->addTimeline(timeline);
    return timeline;
  }

  void play(int start, int end, bool loop) {
    node->runAction(action);
    action->gotoFrameAndPlay(start, end, loop);
  }
  // The extra hundredth of a frame keeps rounding errors from ending a step one frame short.
  void advance(float count) { action->step((count + 0.01f) / 60); }

  RefPtr<Node> node = Node::create();
  RefPtr<ActionTimeline> action = ActionTimeline::create();
  std::string told;
  std::function<void()> onEvent;  // runs once
};

}  // namespace

TEST_F(TimelineTest, JumpsAndStepsShowTheValueBetweenTwoKeyFrames) {
  // Between 40 at 10 and 100 at 20, frame 12 gives 40 + 60 * 0.2 = 52. Before the first key frame
  // its value holds, and behind the last that of the last; -1 counts as behind the last. The
  // numbers go back and forth, so a place remembered from the call before must not mislead.
  const std::pair<int, float> expected[] = {{0, 40},   {15, 70}, {10, 40}, {25, 200},
                                            {99, 300}, {3, 40},  {12, 52}, {-1, 300}};
  for (auto move : {&Timeline::gotoFrame, &Timeline::stepToFrame}) {
    Timeline* timeline = way({{10, 40}, {20, 100}, {30, 300}});
    for (const auto& [number, x] : expected) {
      (timeline->*move)(number);
      EXPECT_FLOAT_EQ(x, node->getPositionX()) << number;
    }
  }
}

TEST_F(TimelineTest, EventsFireOnceAndInOrder) {
  // A jump tells only the last key frame at or before its target: 13 tells 12, and 3 tells
  // nothing. A step tells all it passes: 27 tells 5, 12 and 20, and two frames at index 5 are both
  // told.
  const struct {
    std::vector<unsigned> indexes;
    int jump;
    std::vector<int> steps;
    const char* told;
  } cases[] = {
      {{5, 12, 20}, 3, {4, 5, 6, 11}, "5 "}, {{5, 12, 20}, 3, {27, 28}, "5 12 20 "},
      {{5, 12, 20}, 13, {2, 6}, "12 5 "},  // back before the first, and on
      {{0, 5, 15}, 7, {2}, "5 15 0 "},     // back by way of the last
      {{10}, 0, {9, 10, 11}, "10 "},         {{0, 5, 5, 9}, 0, {7}, "0 5 5 "},
  };
  for (const auto& each : cases) {
    told.clear();
    Timeline* timeline = events(each.indexes);  // without a node
    timeline->gotoFrame(each.jump);
    for (int number : each.steps) timeline->stepToFrame(number);
    EXPECT_EQ(each.told, told);
  }
}

TEST_F(TimelineTest, ALoneKeyFrameShowsWhenPlayCameBeforeTheRunAndOnTheNextNode) {
  way({{0, 77}});
  action->gotoFrameAndPlay(0);
  EXPECT_EQ(0, node->getPositionX());
  node->runAction(action);
  frame();
  EXPECT_EQ(77, node->getPositionX());

  Node* other = Node::create();
  other->addChild(Node::create());
  other->getChildren()[0]->setUserObject(ActionTimelineData::create(0));
  other->setTag(4);
  // Running on another tree binds the timeline to the child with the number 0 there, and the
  // action takes over the root's tag.
  other->runAction(action);
  advance(1);
  EXPECT_EQ(77, other->getChildren()[0]->getPositionX());
  EXPECT_EQ(4, action->getTag());
}

TEST_F(TimelineTest, FramesOutOfOrderOrOfAnotherKindDoNoHarm) {
  Timeline* timeline = way({{10, 1}, {50, 2}, {0, 3}, {30, 4}, {4000000000u, 5}, {40, 6}});
  Frame* stranger = VisibleFrame::create();
  stranger->setFrameIndex(20);
  timeline->insertFrame(stranger, 1);
  timeline->insertFrame(stranger, -5);
  timeline->insertFrame(stranger, 99);
  for (int number = -2; number < 60; ++number) {
    // The factor 7 scatters the jumps, 8 going to 56 and 9 to 3, and a step follows from each.
    // Nothing is compared; the loop only has to get through.
    timeline->gotoFrame(number * 7 % 60);
    timeline->stepToFrame(number);
  }
  Timeline* mixed = way({{0, 8}});
  mixed->addFrame(stranger);
  // 10 lies between the position at 0 and the stranger at 20. There is no second position to blend
  // with, so 8 holds.
  mixed->gotoFrame(10);
  EXPECT_EQ(8, node->getPositionX());
}

TEST_F(TimelineTest, PlayGoesOnWhenFramesChangeUnderIt) {
  Timeline* moves = way({{0, 0}, {10, 100}, {20, 400}});
  Timeline* fires = events({0, 2, 8, 12});
  play(0, 60, false);
  // play has told 0 already, so this runs at 2 and removes the very frame that is being told; 8
  // must still follow.
  onEvent = [&] { fires->removeFrame(fires->getFrames()[1]); };
  advance(5);
  moves->removeFrame(moves->getFrames()[1]);
  advance(4);
  // With the key frame at 10 gone, frame 9 lies between 0 at 0 and 400 at 20: 400 * 9 / 20 = 180.
  EXPECT_EQ(180, node->getPositionX());
  EXPECT_EQ("0 2 8 ", told);
}

TEST_F(TimelineTest, TimeIsRoundedSoThatTheLastFrameAndTheLoopShareAStep) {
  events({0, 60});
  action->setLastFrameCallFunc([&] { told += "end "; });
  play(0, 60, true);
  // 1/60 is not exact as a float, so the sum may fall just under 59 frames, which plain truncation
  // would turn into 58.
  for (int i = 0; i < 59; ++i) action->step(1.0f / 60);
  EXPECT_EQ(59, action->getCurrentFrame());
  action->step(1.0f / 60);
  EXPECT_EQ("0 60 end 0 ", told);
  EXPECT_EQ(0, action->getCurrentFrame());
}

TEST_F(TimelineTest, AStepWithoutTimeKeepsItsFrameAndTellsNothing) {
  events({5, 10, 15, 30});
  node->runAction(action);
  for (const auto& [speed, seconds] : {std::pair{0.f, 1.f}, {1.f, 0.f}}) {
    action->setTimeSpeed(speed);
    action->gotoFrameAndPlay(10, 20, false);
    // The jump has told 10 itself; the step after it must not tell it again.
    told.clear();
    action->step(seconds);
    EXPECT_EQ(10, action->getCurrentFrame());
    EXPECT_EQ("", told);
  }
}

TEST_F(TimelineTest, WithoutALoopItRestsBehindTheEndAndStaysWithItsNode) {
  way({{0, 0}, {60, 60}});
  play(0, 10, false);
  action->setCurrentFrame(11);
  EXPECT_EQ(0, action->getCurrentFrame());
  frame(12.5 / 60);
  frame();
  EXPECT_FALSE(action->isPlaying());
  // The step of 12.5 frames is not cut off at the end frame 10: 12 is shown, and the next frame
  // leaves it there.
  EXPECT_EQ(12, node->getPositionX());
  EXPECT_EQ(1, node->getNumberOfRunningActions());
}

TEST_F(TimelineTest, WhatTheLastFrameCallbackDecidesHolds) {
  way({{0, 0}, {60, 60}});
  // Each callback runs when frame 10 is reached, and what it does must win over the loop or the
  // end that follows. After pause x rests at 10 instead of going back to 0, and after stop too,
  // though isPlaying stays true. The last case drops the function while it runs, and the loop goes
  // on to 0.
  const struct {
    const char* name;
    bool loop;
    std::function<void()> callback;
    bool playing;
    float x;
  } cases[] = {
      {"next clip", false, [&] { action->gotoFrameAndPlay(30, 40, false); }, true, 30},
      {"pause elsewhere", true, [&] { action->gotoFrameAndPause(50); }, false, 50},
      {"pause", true, [&] { action->pause(); }, false, 10},
      {"stop", true, [&] { node->stopAllActions(); }, true, 10},
      {"forget itself", true, [&] { action->clearLastFrameCallFunc(); }, true, 0},
  };
  for (const auto& each : cases) {
    action->setLastFrameCallFunc(each.callback);
    play(0, 10, each.loop);
    advance(10);
    EXPECT_EQ(each.playing, action->isPlaying()) << each.name;
    EXPECT_FLOAT_EQ(each.x, node->getPositionX()) << each.name;
  }

  // The action still loops from the last case. It is paused at 10 with the end already reported; a
  // second call after resume would pause it once more.
  action->setLastFrameCallFunc([&] { action->pause(); });
  advance(10);
  action->resume();
  advance(1);
  EXPECT_TRUE(action->isPlaying()) << "the pass has been reported, and the next one begins";
  EXPECT_EQ(0, action->getCurrentFrame());
}

TEST_F(TimelineTest, AJumpFromAnEventEndsTheStep) {
  events({2, 4, 6, 30});
  way({{0, 0}, {60, 60}});
  action->setLastFrameCallFunc([&] { told += "end "; });
  play(0, 5, false);
  onEvent = [&] { action->gotoFrameAndPlay(30, 40, false); };
  advance(8);
  // The events at 4 and 6 and the end of the old clip are dropped, and so is the rest of the time:
  // 30 is shown, not a later frame.
  EXPECT_EQ("2 30 ", told);
  EXPECT_EQ(30, node->getPositionX());
  EXPECT_TRUE(action->isPlaying());
}

TEST_F(TimelineTest, AnEventMayRemoveItsTimelineItsNodeAndItsAction) {
  Timeline* first = events({3});
  events({4});
  way({{0, 0}, {60, 60}});
  play(0, 5, true);
  frame();
  // Afterwards the fixture holds neither node nor action, yet the step has to finish and tell 4
  // from the second timeline.
  onEvent = [&] {
    action->removeTimeline(first);
    node->removeFromParent();
    node = nullptr;
    action = nullptr;
  };
  advance(8);
  EXPECT_EQ("3 4 ", told);
}

TEST_F(TimelineTest, ScriptsBuildCopyAndPlayOne) {
  // Key frames stand 10 apart, and set names the method that takes each value. Tag 3 is the
  // hero's; tag 1 belongs to no node, yet its events are told.
  run(R"(
    local function timeline(tag, class, set, ...)
      local line = ccs.Timeline:create()
      line:setActionTag(tag)
      for i, value in ipairs {...} do
        local frame = class:create()
        frame:setFrameIndex(10 * (i - 1))
        frame[set](frame, value)
        line:addFrame(frame)
      end
      return line
    end
    local model = ccs.ActionTimeline:create()
    model:setDuration(10)
    model:addTimeline(timeline(3, ccs.ColorFrame, 'setAlpha', 255, 0))
    model:addTimeline(timeline(3, ccs.RotationSkewFrame, 'setSkewY', 0, 90))
    model:addTimeline(timeline(1, ccs.EventFrame, 'setEvent', 'go', 'halt'))
    hero = cc.Node:create()
    hero:setUserObject(ccs.ActionTimelineData:create(3))
    scene:addChild(hero)
    action, told = model:clone(), ''
    action:setFrameEventCallFunc(function(frame) told = told .. frame:getEvent() .. ' ' end)
    action:setLastFrameCallFunc(function(...) told = told .. select('#', ...) end)
    hero:runAction(action)
    action:gotoFrameAndPause(5))");
  // Half way, 255 to 0 gives 127.5, cut to 127, and 0 to 90 gives 45. The timeline with tag 1 was
  // added last but is listed first.
  EXPECT_EQ("127 45 1",
            run("return hero:getOpacity(), hero:getRotationSkewY(), action:getTimelines()[1]:getActionTag()"));
  run("action:gotoFrameAndPlay(0, false)");
  frames(20);
  // The 0 is the number of arguments that the last-frame callback receives.
  EXPECT_EQ("go halt 0", run("return told"));
  EXPECT_TRUE(error("action:setFrameEventCallFunc()")
                  .ends_with("'setFrameEventCallFunc' function of ActionTimeline has wrong number of arguments: 0, "
                             "was expecting 1\n"));
}
