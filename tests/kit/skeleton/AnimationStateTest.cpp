/*
 * Plays small animations on the tracks of an AnimationState and checks both what it reports and
 * where the bone ends up. A test sets or queues animations and then calls step(), which empties
 * the record, advances, applies the state to the figure and returns the words that hear() gathered
 * meanwhile. set() itself reports nothing, so a change made between two steps is told in the next
 * one.
 */
#include "kit/skeleton/AnimationState.h"

#include "tests/kit/skeleton/Rig.h"

using namespace kit::skeleton;

namespace {

class SkeletonTracks : public Rig {
 protected:
  // walk moves x by 100 in one second and is flipped from 0.5 to 0.9; far holds 1000 for two
  // seconds; still has one key at 0 and so no length.
  SkeletonTracks() {
    make(
        "'bones':[{'name':'b'}],'events':{'first':{},'middle':{},'last':{}},'animations':{"
        "'walk':{'bones':{'b':{'translate':[{'time':0},{'time':1,'x':100}],"
        "'flipX':[{'time':0.5,'x':true},{'time':0.9}]}},"
        "'events':[{'time':0,'name':'first'},{'time':0.5,'name':'middle'},{'time':1,'name':'last'}]},"
        "'far':{'bones':{'b':{'translate':[{'time':0,'x':1000},{'time':2,'x':1000}]}}},"
        "'still':{'bones':{'b':{'translate':[{'time':0,'x':-200}]}}}}");
  }
  const Animation& named(Text name) const { return *data->findAnimation(name); }
  float x() const { return figure->bones[0].own.position.x; }

  std::string step(float seconds) {  // what it reports
    heard.clear();
    state.advance(seconds);
    state.apply(*figure);
    return heard;
  }
  // The table follows the order of ReportType: start, end, completed pass. An event goes by its
  // own name and does not index it. The track must still have its entry during a report, even
  // after a listener called clear(), because the name is read first.
  void hear(int track, ReportType type, const Event* event, int loopCount) {
    const std::string name = state.getCurrent(track)->animation->name;
    const std::string words[] = {"+" + name, "-" + name, name + "#" + std::to_string(loopCount)};
    const std::string word = event ? event->name : words[int(type)];
    heard += (heard.empty() ? "" : " ") + word;
    if (react) react(word);
  }

  std::string heard;
  std::function<void(Text)> react;
  // Declared last and so destroyed first, while the members that hear() uses still exist.
  AnimationState state{std::bind_front(&SkeletonTracks::hear, this)};
};

TEST_F(SkeletonTracks, ALoopTellsEachEventOnceAndInOrder) {
  state.set(0, named("walk"), true);
  EXPECT_EQ("", heard);
  EXPECT_EQ("+walk first", step(0));
  EXPECT_EQ("", step(0));
  EXPECT_EQ("middle", step(0.5));
  EXPECT_EQ("last first walk#1", step(0.5));
  EXPECT_EQ("", step(0.25));
  // Time goes from 1.25 to 5.75. Four passes end on the way, but their events are not told four
  // times over; 0.75 into the sixth pass x is 75.
  EXPECT_EQ("middle last first middle walk#5", step(4.5));
  EXPECT_FLOAT_EQ(75, x());
  EXPECT_TRUE(figure->bones[0].own.flipX);
  step(0.5);  // past the key that takes the flip back
  EXPECT_FALSE(figure->bones[0].own.flipX);

  // A step that is no number changes nothing, -1.5 goes back from 6.25 to 4.75 in silence, and
  // -100 stops at 0, from where 0.5 reaches middle.
  EXPECT_EQ("", step(NAN));
  EXPECT_EQ("", step(-1.5));
  EXPECT_FLOAT_EQ(75, x());
  EXPECT_EQ("", step(-100));
  EXPECT_EQ("middle", step(0.5));
}

TEST_F(SkeletonTracks, AnAnimationThatPlaysOnceShowsItsLastPoseBeforeItEnds) {
  state.set(0, named("walk"), false);
  EXPECT_EQ("+walk first middle last walk#1", step(7));
  EXPECT_EQ("-walk", step(1));
  EXPECT_EQ(100, x());
  EXPECT_FALSE(state.getCurrent(0));

  state.set(0, named("still"), true);
  EXPECT_EQ("+still still#1", step(0));
  EXPECT_EQ("", step(5));
}

TEST_F(SkeletonTracks, TheQueueTakesOverAfterItsDelaysAndSetEmptiesIt) {
  state.setMix(named("far"), named("walk"), 0.5);
  // The track is empty, so far starts at once in spite of its delay.
  state.add(0, named("far"), true, 9);
  // A negative delay counts back from the end of far: its length 2, less the mix of 0.5, less 0.25
  // gives 1.25.
  EXPECT_EQ(1.25, state.add(0, named("walk"), false, -0.25)->delay);
  state.add(0, named("still"), true, 3);
  state.add(0, named("far"), true, 1);
  EXPECT_EQ("+far", step(1.25));
  EXPECT_EQ("-far +walk first", step(0.25));
  EXPECT_FLOAT_EQ((1000 + 25) / 2.f, x());
  EXPECT_EQ("middle last walk#1", step(2));
  EXPECT_EQ("", step(1));
  EXPECT_EQ("-walk +still still#1", step(0));
  state.set(0, named("still"), true);
  EXPECT_EQ("-still +still still#1", step(5));
  EXPECT_EQ("", step(5));
}

TEST_F(SkeletonTracks, WhatIsQueuedLatePlaysFromItsBeginningAndALoopEndsItsPassFirst) {
  // walk stands at 2.5 when far is queued. In a loop with delay 0 the change waits for the end of
  // the pass at 3, hence 0.5. A delay of 1 is long past, so far starts at once, but from its
  // beginning.
  const struct {
    bool loops;
    float delay, wait;
  } cases[] = {{true, 0, 0.5}, {true, -0.25, 0.25}, {true, 1, 0}, {false, 0, 0}, {false, 4, 1.5}};
  for (const auto& [loops, delay, wait] : cases) {
    state.clearAll();
    state.set(0, named("walk"), loops);
    step(2.5);
    state.add(0, named("far"), false, delay);
    // A step of 0 would already make the change when it is due.
    if (wait > 0) step(wait);
    EXPECT_EQ("walk", state.getCurrent(0)->animation->name) << delay;
    EXPECT_EQ("-walk +far", step(0.25)) << delay;
    EXPECT_EQ(0.25, state.getCurrent(0)->time) << delay;
  }
}

TEST_F(SkeletonTracks, TheOldAnimationRunsOnSilentlyWhileTheNewOneFadesIn) {
  state.setMix(named("walk"), named("far"), 1);
  state.setMix(named("far"), named("still"), 1);
  for (const auto& [faded, from] : {std::pair{0.25f, 50.f}, {0.5f, 1000.f}}) {  // interrupted early, and late
    state.clearAll();
    state.set(0, named("walk"), true);
    step(0.25);
    state.set(0, named("far"), true);
    EXPECT_EQ("-walk +far", step(0));
    EXPECT_FLOAT_EQ(25, x());
    EXPECT_EQ("", step(faded));
    EXPECT_FLOAT_EQ(between(25 + 100 * faded, 1000.f, faded), x());
    state.set(0, named("still"), true);
    step(0);
    // A fade starts from one older animation only. Interrupted at 0.25 that is walk, which has
    // reached 50; at 0.5 it is far with 1000.
    EXPECT_FLOAT_EQ(from, x());
    step(1);
    EXPECT_FLOAT_EQ(-200, x());
  }
}

TEST_F(SkeletonTracks, AHigherTrackOverridesOnlyWhatItHasKeysFor) {
  EXPECT_FALSE(state.set(-1, named("far"), true) || state.add(-1, named("far"), true, 0));
  state.set(2000000000, named("far"), true);
  state.set(3, named("walk"), true);
  step(0.5);
  EXPECT_EQ(1000, x());
  EXPECT_TRUE(figure->bones[0].own.flipX);
  state.clearAll();
  EXPECT_EQ("-walk -far", step(1));
  EXPECT_EQ(1000, x());
}

TEST_F(SkeletonTracks, WhatAListenerStartsIsToldInTheNextFrameAndBeforeItsEvents) {
  // Here set() and clear() are called from within a report. The frame at hand is still told to its
  // end, and the end of walk follows in the next.
  react = [&](Text word) {
    if (word == "+far") state.set(0, named("walk"), true);
    if (word == "middle") state.clear(0);
  };
  state.set(0, named("far"), true);
  EXPECT_EQ("+far", step(0));
  EXPECT_EQ("-far +walk first middle last first walk#1", step(1));
  EXPECT_EQ("-walk", step(1));
}

}  // namespace
