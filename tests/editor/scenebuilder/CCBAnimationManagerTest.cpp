/*
 * Plays timelines and checks the nodes at chosen moments. Tests describe a document as plain data
 * (sequences, records, tracks of keyframes), show() turns it into nodes, and play() and frame()
 * let time pass. Audience is both the resolver of callbacks and the manager's delegate, and notes
 * in `heard` what reaches it, in order. Many tests also compare log(), so a missing or an extra
 * warning fails them.
 */
#include "engine/actions/CompositeActions.h"
#include "engine/actions/TransformActions.h"
#include "engine/audio/simple/SimpleAudioEngine.h"
#include "engine/editor/scenebuilder/TimelineActions.h"
#include "engine/scene/core/ActionManager.h"
#include "engine/scene/sprite/Sprite.h"
#include "kit/sound.h"
#include "tests/editor/scenebuilder/Documents.h"
#include "tests/support/SoundFile.h"

namespace documents {

namespace {

struct Audience : Ref, CCBSelectorResolver, CCBAnimationManagerDelegate {
  // Any other name resolves to nothing; the keyframe "boo" further down relies on that.
  CallFuncHandler resolveCallFuncSelector(Ref*, const char* name) override {
    return name == std::string("clap") ? CallFuncHandler(&Audience::clap) : nullptr;
  }
  void clap(Node* root) {
    heard += "clap ";
    // Runs inside the callback, so a test can restart or remove the document while its timeline is
    // being stepped.
    if (then) then(root);
  }
  void sequenceCompletedNamed(const char* name) override { heard += name + std::string(" "); }

  std::string heard;
  std::function<void(Node*)> then;
};

Fields clapAt(float time) { return {time, "clap", OF_OWNER}; }

class CCBAnimationManagerTest : public Documents {
 protected:
  // The record's tracks belong to "first" unless they say otherwise; "second" is there so that the
  // manager has more than one sequence to choose from.
  Node* playing(const Record& record) { return show({false, {{"first"}, {"second"}}, 0, record}); }
  RefPtr<Audience> audience = autoreleased(new Audience);
};

}  // namespace

// Each row goes from one keyframe at 0.25 s to another at 0.75 s. The two position rows have the
// same keyframes but different base values, and run from 200 to 190 and from 1 to 11: the base
// value decides how a keyframe is read. Rotation from 350 to 10 passes 180, so it follows the
// numbers, not the shorter way round. `visible` and `displayFrame` have nothing in between and
// keep their start until the second keyframe.
TEST_F(CCBAnimationManagerTest, EachPropertyStartsAtItsFirstKeyframeAndGoesToTheNext) {
  // Doubles the values whose base asks for it: the scale row's 2 and 4 become 4 and 8.
  CCBReader::setResolutionScale(2);
  const struct {
    PropertyType type;
    std::string name;
    Fields from, to, base;
    float (*get)(Node*);
    float start, half, end;
  } cases[] = {
      {POSITION,
       "position",
       {0.f, 1.f},
       {0.f, 11.f},
       {0.f, 0.f, 1u},
       [](Node* n) { return n->getPositionY(); },
       200,
       195,
       190},
      {POSITION, "position", {0.f, 1.f}, {0.f, 11.f}, {}, [](Node* n) { return n->getPositionY(); }, 1, 6, 11},
      {SCALE_LOCK, "scale", {1.f, 2.f}, {1.f, 4.f}, {1.f, 1.f, 1u}, [](Node* n) { return n->getScaleY(); }, 4, 6, 8},
      {FLOAT_PAIR, "skew", {0.f, 2.f}, {0.f, 4.f}, {}, [](Node* n) { return n->getSkewY(); }, 2, 3, 4},
      {DEGREES, "rotation", {350.f}, {10.f}, {}, [](Node* n) { return n->getRotationSkewY(); }, 350, 180, 10},
      {DEGREES,
       "rotationX",
       {2.f},
       {4.f},
       {},
       [](Node* n) { return n->getRotationSkewX() - n->getRotationSkewY(); },
       2,
       3,
       4},
      {DEGREES,
       "rotationY",
       {2.f},
       {4.f},
       {},
       [](Node* n) { return n->getRotationSkewY() - n->getRotationSkewX(); },
       2,
       3,
       4},
      {BYTE, "opacity", {byte(10)}, {byte(30)}, {}, [](Node* n) { return float(n->getOpacity()); }, 10, 20, 30},
      {COLOR3,
       "color",
       {byte(0), byte(10), byte(0)},
       {byte(0), byte(30), byte(0)},
       {},
       [](Node* n) { return float(n->getColor().g); },
       10,
       20,
       30},
      {CHECK, "visible", {byte(0)}, {byte(1)}, {}, [](Node* n) { return float(n->isVisible()); }, 0, 0, 1},
      {SPRITE_FRAME,
       "displayFrame",
       {"squares.plist", "green"},
       {"squares.plist", "blue"},
       {},
       [](Node* n) { return static_cast<Sprite*>(n)->getTextureRect().origin.y; },
       20,
       20,
       40},
  };
  for (const auto& each : cases) {
    Record record{.kind = "CCSprite", .tracks = {{each.type, each.name, {{0.25f, each.from}, {0.75f, each.to}}}}};
    if (!each.base.empty()) record.properties = {{each.type, each.name, each.base}};
    Node* node = playing(record);
    // Before any time has passed the first keyframe's value already holds, although its time is
    // 0.25 s.
    EXPECT_EQ(each.start, each.get(node)) << each.name;
    // Just past the middle, 0.5 s; the 1 ms too much lies within the one percent allowed below.
    play(0.501f);
    EXPECT_NEAR(each.half, each.get(node), each.half / 100) << each.name;
    frame(0.3);
    EXPECT_NEAR(each.end, each.get(node), 1e-3) << each.name;
  }
  EXPECT_EQ("", log());
}

TEST_F(CCBAnimationManagerTest, AKeyframeEasesTheWayToTheNext) {
  using namespace TweenFunction;
  const float time = 0.3f, option = 0.7f;
  // The index is the easing number in the document. Number 0 is at the target at once, 1 goes
  // evenly, and 14 is unknown: it is logged and goes evenly as well. The bounce and back kinds
  // take no option.
  const float shares[] = {1,
                          time,
                          easeIn(time, option),
                          easeOut(time, option),
                          easeInOut(time, option),
                          elasticEaseIn(time, option),
                          elasticEaseOut(time, option),
                          elasticEaseInOut(time, option),
                          bounceEaseIn(time),
                          bounceEaseOut(time),
                          bounceEaseInOut(time),
                          backEaseIn(time),
                          backEaseOut(time),
                          backEaseInOut(time),
                          time};
  for (unsigned easing = 0; easing < std::size(shares); ++easing) {
    Node* node = playing({.tracks = {{DEGREES, "rotation", {{0, {0.f}, easing, option}, {1, {100.f}}}}}});
    play(time);
    EXPECT_NEAR(shares[easing] * 100, node->getRotation(), 0.05) << easing;
  }
  EXPECT_EQ("CCBReader: Unkown easing type 14", log());
}

TEST_F(CCBAnimationManagerTest, ATweenLeadsToTheFirstFrameAndBackToBaseValues) {
  Node* node = show({false,
                     {{"first"}, {"second", 1, -1, {clapAt(0.25f)}}},
                     0,
                     {.tracks = {{DEGREES, "rotation", {{0, {90.f}}}}, slide(100, 200, 1), {BYTE, "opacity", {}, 1}},
                      .properties = {{DEGREES, "rotation", {10.f}}}}},
                    audience);
  CCBAnimationManager* manager = managerOf(node);
  manager->setDelegate(audience);
  play(0.9f);
  // A tween of 1 s leads from the present values to the first ones of "second". Rotation has no
  // track there and returns from 90 to its base value 10, so halfway it is 50; x goes from 0 to
  // 100 and is 50 as well.
  manager->runAnimationsForSequenceNamedTweenDuration("second", 1);
  play(0.5f);
  EXPECT_NEAR(50, node->getRotation(), 0.1);
  EXPECT_NEAR(50, node->getPositionX(), 0.1);
  // The callback at 0.25 s counts from the call, not from the end of the tween.
  EXPECT_EQ("clap ", audience->heard);
  frame(1);
  // 1.5 s after the call: the tween took 1 s, and half of the way from 100 to 200 is done.
  EXPECT_NEAR(150, node->getPositionX(), 0.1);
  EXPECT_STREQ("second", manager->getRunningSequenceName());
  // Now 2.1 s have passed, more than the tween and the sequence together, so the completion is
  // reported.
  frame(0.6);
  EXPECT_EQ("clap second ", audience->heard);
  EXPECT_EQ("second", manager->getLastCompletedSequenceName());
  EXPECT_FALSE(manager->getRunningSequenceName());
  // The opacity track has no keyframes and leaves the node as it was.
  EXPECT_EQ(255, node->getOpacity());
  EXPECT_EQ("", log());
}

TEST_F(CCBAnimationManagerTest, AnUnknownSequenceChangesNothingAndEndsAChain) {
  // The numbers behind the name are the length and the id of the sequence to follow; there is none
  // with the id 7.
  Node* node = show({false, {{"first", 1, 7}}, 0, {.tracks = {slide(0, 10)}}});
  play(0.5f);
  managerOf(node)->runAnimationsForSequenceNamed("third");
  EXPECT_EQ("CCBAnimationManager: there is no sequence named \"third\"", log());
  frame(0.6);
  EXPECT_EQ("CCBAnimationManager: there is no sequence with the id 7", log());
  // The unknown name did not stop "first", which reached its end; the chain breaks there and no
  // action is left.
  EXPECT_EQ(10, node->getPositionX());
  EXPECT_EQ(0, node->getNumberOfRunningActions());
  EXPECT_EQ(0, managerOf(node)->getSequenceDuration("third"));
}

TEST_F(CCBAnimationManagerTest, TracksThatCannotBePlayedArePassedOver) {
  const std::pair<Track, std::string> cases[] = {
      {{BYTE, "scale", {{0, {byte(2)}}}}, "CCBReader: a value of the wrong kind for the property scale"},
      {{TEXT, "color", {{0, {}}}}, "CCBReader: a value of the wrong kind for the property color"},
      {{SPRITE_FRAME, "displayFrame", {{0, {"", "red.png"}}}},
       "CCBReader: only a sprite has the property displayFrame"},
      {{DEGREES, "tilt", {{0, {1.f}}, {1, {2.f}}}},
       "unsupported property name is tilt\nCCBReader: Failed to create animation for property: tilt"},
  };
  for (const auto& [track, said] : cases) {
    // The bad track comes first, so the slide behind it shows that the rest of the node still
    // plays.
    Node* node = playing({.kind = "CCLayer", .tracks = {track, slide(0, 10)}});
    play(1.1f);
    EXPECT_EQ(said, log());
    EXPECT_EQ(10, node->getPositionX());
  }
}

TEST_F(CCBAnimationManagerTest, TimesOutOfOrderCountAsNoneAndATrackMayBeVeryLong) {
  Node* node =
      playing({.tracks = {{DEGREES, "rotation", {{0, {0.f}}, {-5, {10.f}}, {NAN, {20.f}}, {0, {30.f}}, {1, {40.f}}}}}});
  play(0.5f);
  // The times -5, NAN and the second 0 take no time, so the track stands at 30 right away and is
  // halfway to 40.
  EXPECT_NEAR(35, node->getRotation(), 0.01);

  Track track{DEGREES, "rotation"};
  // 50001 keyframes within one second, each with its own index as value, so the middle is 25000.
  for (int i = 0; i <= 50000; ++i) track.keys.push_back({float(i) / 50000, {float(i)}});
  node = playing({.tracks = {track}});
  play(0.5f);
  EXPECT_NEAR(25000, node->getRotation(), 5);
}

TEST_F(CCBAnimationManagerTest, NodesMayGoWhileTheirTimelineLoops) {
  const Record moving{.tracks = {slide(0, 10)}}, listed{.outlet = "listed", .tracks = {slide(0, 10)}};
  const WeakPtr<Node> root =
      show({true, {{"loop", 1, 0}}, 0, {.outlet = "root", .children = {moving, listed, moving}}});
  // The reader may hold nodes too; without it the weak pointers show whether the scene and the
  // manager let go.
  reader = nullptr;
  const WeakPtr<Node> first = root->getChildren()[0], second = root->getChildren()[1];
  frame();
  first->removeFromParent();
  second->removeFromParent();
  // The first node must go at once. The second is named as an outlet, and has to be gone only
  // along with the root, below.
  EXPECT_FALSE(first);
  play(1.1f);
  play(0.5f);
  // The first round ran 0.1 s too long, and that is not carried over: half a second later the
  // slide is at 5, not 6.
  EXPECT_NEAR(5, root->getChildren()[0]->getPositionX(), 0.01);
  root->removeFromParent();
  EXPECT_FALSE(root);
  EXPECT_FALSE(second);
}

// `part` is a node of the outer document and the root of its own, so two managers act on it.
// Starting "slide" again stops everything on the outer root, whose scale stays 1, but on `part`
// just the outer manager's own slide: the scaling and the spinner's turning go on.
TEST_F(CCBAnimationManagerTest, OnANestedRootEachManagerStopsOnlyItsOwn) {
  write("spinner", spinner());
  Record record = nested("spinner");
  record.tracks = {{POSITION, "position", {{0, {0.f, 0.f}}, {4, {40.f, 0.f}}}}};
  Node* root = show({false, {{"slide", 4}}, 0, {.children = {record}}});
  Node* part = root->getChildren()[0];
  root->runAction(ScaleTo::create(1, 2));
  part->runAction(ScaleTo::create(1, 2));
  managerOf(root)->runAnimationsForSequenceNamed("slide");
  play(1.01f);
  frame(0.5);
  // 1.51 s of the 4 s to 40.
  EXPECT_NEAR(15.1, part->getPositionX(), 0.01);
  EXPECT_NEAR(50, part->getRotation(), 0.01);
  EXPECT_EQ(2, part->getScale());
  EXPECT_EQ(1, root->getScale());
}

// The loop lasts 1 s. The unresolved callback is passed over, the one at 2 s lies behind the end
// and is not heard, and the one at the end comes before the report "loop". If that callback
// removes the document, neither the report nor another round follows.
TEST_F(CCBAnimationManagerTest, WhatIsDueAtTheEndOfALoopComesBeforeTheNextRound) {
  for (const float last : {1.f, 1.00001f}) {  // rounding may put a keyframe just behind the end
    const Fields unknown{0.1f, "boo", OF_OWNER};
    for (const bool leaves : {false, true}) {
      const WeakPtr<Node> root =
          show({false, {{"loop", 1, 0, {unknown, clapAt(0.17f), clapAt(last), clapAt(2)}}}, 0}, audience);
      managerOf(root)->setDelegate(audience);
      audience->then = [&](Node* sender) {
        if (leaves && audience->heard == "clap clap ") sender->removeFromParent();
      };
      // Steps the actions directly by 0 and exactly 1, so the end is met without the rounding of a
      // clock.
      for (float seconds : {0.f, 1.f}) scene->getActionManager()->update(seconds);  // to the last digit
      frame();
      EXPECT_EQ(leaves ? "clap clap " : "clap clap loop ", std::exchange(audience->heard, "")) << last;
      EXPECT_EQ(leaves, !root) << last;
      if (root) root->removeFromParent();
    }
  }
}

TEST_F(CCBAnimationManagerTest, ACallbackMayStartASequenceOrRemoveTheDocument) {
  write("part", {false, {{"again", 1, -1, {clapAt(0)}}}, 0});
  // The callback sits at time 0 of the sequence it starts. A new start waits for the next frame,
  // so three frames bring two claps and not an endless round.
  audience->then = [](Node* root) { managerOf(root)->runAnimationsForSequenceNamed("again"); };
  Node* outer = show({.root = {.children = {nested("part")}}}, audience);
  frames(3);
  EXPECT_EQ("clap clap ", std::exchange(audience->heard, ""));
  outer->removeFromParent();

  // Removing the root from its own callback must end the loop and free the document, with no
  // second clap.
  audience->then = [](Node* root) { root->removeFromParent(); };
  const WeakPtr<Node> root = show({false, {{"loop", 1, 0, {clapAt(1)}}}, 0, {.tracks = {slide(0, 1)}}}, audience);
  reader = nullptr;
  play(1.1f);
  EXPECT_EQ("clap ", audience->heard);
  EXPECT_FALSE(root);
}

TEST_F(CCBAnimationManagerTest, ASoundAtTheEndOfALoopIsHeardAsItsFileHasIt) {
  kit::AudioOutput& output = kit::AudioOutput::shared();
  output.useLoopback(44100);
  support::writeTone(folder + "/tone.wav", 1);
  // The three numbers behind the file name have no effect: the tone keeps its 440 Hz and is heard
  // on the right too.
  show({false, {{"loop", 1, 0, {}, {{1.f, "tone.wav", 2.f, -1.f, 0.5f}}}}, 0});
  play(0.9f);
  frame(0.2);
  const support::Heard heard = support::listen(output.render(0.3));
  EXPECT_NEAR(440, heard.hertz, 20);
  EXPECT_GT(heard.right, 0.1);
  simpleaudio::SimpleAudioEngine::end();
  output.close();
}

TEST_F(CCBAnimationManagerTest, TimelineActionsCloneAndOnlySomeHaveAWayBack) {
  Node* node = Node::create();
  scene->addChild(node);
  auto* jump = CCBEaseInstant::create(MoveBy::create(2, {10, 0}));
  node->runAction(jump->reverse());
  node->runAction(CCBRotateXTo::create(2, 40)->clone());
  node->runAction(CCBSetSpriteFrame::create(nullptr)->reverse());
  play(1);
  // The eased move takes its whole way with the first step, here backwards, though it lasts 2 s;
  // that is why it still counts as running below.
  EXPECT_EQ(-10, node->getPositionX());
  EXPECT_NEAR(20, node->getRotationSkewX(), 0.01);
  EXPECT_EQ(2, node->getNumberOfRunningActions());
  // A turn to a fixed angle has no reverse, so the wrapper gives none either.
  EXPECT_FALSE(CCBEaseInstant::create(CCBRotateTo::create(1, 1))->reverse());
}

}  // namespace documents
