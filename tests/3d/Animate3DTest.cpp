#include "engine/3d/Animate3D.h"

#include "engine/3d/Skeleton3D.h"
#include "engine/actions/CompositeActions.h"
#include "tests/3d/ModelTest.h"

using namespace engine;

namespace {

class Animate3DTest : public ModelTest {
 protected:
  static Animation3D* animation(const char* name) { return Animation3D::create("arm.c3t", name); }
  Animate3D* loop(const char* name) {  // runs on the arm
    Animate3D* action = Animate3D::create(animation(name));
    arm->runAction(RepeatForever::create(action));
    return action;
  }
  void play(int hundredths) { frames(hundredths, 0.01); }
  Vec3 hand() { return originOf(arm->getSkeleton()->getBoneByName("hand")->getWorldMatrix()); }
  Sprite3D* arm = show();
};

TEST_F(Animate3DTest, ACurveStaysWithinItsKeysWhateverTheirTimes) {
  using enum CurveInterpolation;
  const float values[] = {0, 0, 0, 10, 0, 0, 20, 0, 0, 30, 0, 0};
  const struct {
    std::vector<float> times;
    float time;
    CurveInterpolation mode;
    float x;
  } cases[] = {
      {{0, 1}, 0.25f, LINEAR, 2.5f},
      {{0, 1}, 0.5f, NEAREST, 0},
      {{0, 1}, 0.6f, NEAREST, 10},
      {{0, 1}, 0.5f, CUSTOM, -1},
      {{0.5f}, 1, LINEAR, 0},
      {{0.2f, 0.4f}, 0, LINEAR, 0},
      {{0.2f, 0.4f}, 1, LINEAR, 10},
      {{0, 1}, NAN, LINEAR, 0},
      {{0, 0.5f, 0.5f, 1}, 0.5f, LINEAR, 20},
      {{0, 0.5f, 0.5f, 1}, 0.75f, LINEAR, 25},
      {{0, 0, 1}, 0, LINEAR, 10},
      {{0, 0.8f, 0.2f, 1}, 0.4f, LINEAR, 5},
  };
  for (const auto& [times, time, mode, x] : cases) {
    float result[3] = {-1};
    AnimationCurve<3>::create(times.data(), values, int(times.size()))->evaluate(time, result, mode);
    EXPECT_FLOAT_EQ(x, result[0]) << times.size() << " keys at " << time;
  }
}

TEST_F(Animate3DTest, AnAnimationIsReadOnceForAllNamesOfItsFile) {
  EXPECT_EQ(animation("up"), Animation3D::create(folder + "arm.c3t", "up"));
  EXPECT_EQ(2, animation("")->getDuration());
  EXPECT_EQ(nullptr, animation("up")->getBoneCurves("shoulder"));
}

TEST_F(Animate3DTest, ARangeIsPlayedAsFarAsItLiesInTheAnimation) {
  Animation3D* reach = animation("reach");  // x from 100 to 300 in two seconds
  const struct {
    RefPtr<Animate3D> action;
    float seconds, from, to;
  } cases[] = {
      {Animate3D::create(reach), 2, 100, 300},
      {Animate3D::create(reach, 0.5f, 5), 1.5f, 150, 300},
      {Animate3D::create(reach, 0.5f, 1)->reverse(), 1, 250, 150},
      {Animate3D::create(reach, -1, 2)->clone(), 1, 100, 200},
      {Animate3D::create(reach, 7, 1), 0, 300, 300},
      {Animate3D::createWithFrames(reach, 15, 30), 0.5f, 150, 200},
      {Animate3D::createWithFrames(reach, 15, 30, 0), 0, 100, 100},
      {Animate3D::create(animation("pose"), 1, 1), 0, 100, 100},
  };
  for (const auto& [action, seconds, from, to] : cases) {
    EXPECT_NEAR(seconds, action->getDuration(), 1e-5);
    arm->runAction(action);
    frame();
    EXPECT_NEAR(from, hand().x, 0.01) << seconds;
    frame(seconds + 0.01);
    EXPECT_NEAR(to, hand().x, 0.01) << seconds;
    EXPECT_EQ(0, arm->getNumberOfRunningActions());
  }
}

TEST_F(Animate3DTest, ANegativeSpeedPlaysBackwardsAndANodeWithoutBonesOnlyWaits) {
  Animate3D* action = Animate3D::create(animation("reach"));
  action->setSpeed(-2);
  arm->runAction(action);
  scene->runAction(action->clone());
  frames(2, 0.25);
  EXPECT_AT(hand(), 250, 0, 0);
  EXPECT_EQ(1, scene->getNumberOfRunningActions());
  frame(0.8);
  EXPECT_EQ(0, scene->getNumberOfRunningActions());
}

TEST_F(Animate3DTest, ASecondLoopFadesInAndTheFirstNeverTakesOverAgain) {
  loop("up");
  play(45);  // it comes round in the middle of the fade
  loop("down");
  play(7);
  EXPECT_NEAR(0, hand().y, 15);  // about half way
  play(6);
  for (int i = 0; i < 120; ++i) {
    ASSERT_TRUE(isNear({100, -100, 0}, hand())) << i;
    play(1);
  }
}

TEST_F(Animate3DTest, ARepeatThatStopsBetweenItsRoundsChangesNoFadeEither) {
  arm->runAction(Repeat::create(Animate3D::create(animation("down")), 9));
  play(5);
  loop("up");
  play(14);
  for (int i = 0; i < 70; ++i) {
    ASSERT_TRUE(isNear({100, 100, 0}, hand())) << i;
    play(1);
  }
}

TEST_F(Animate3DTest, AThirdActionFadesBothOthersOutFromWhereTheyAre) {
  Animate3D* first = loop("up");
  play(5);
  Animate3D* second = loop("down");
  play(6);
  const float reached = second->getWeight();
  EXPECT_NEAR(0.4f, reached, 0.01f);
  loop("pose");
  play(6);
  EXPECT_NEAR(reached / 2, second->getWeight(), 0.01f);
  play(6);
  EXPECT_EQ(0, first->getWeight() + second->getWeight());
  EXPECT_AT(hand(), 100, 50, 0);
}

TEST_F(Animate3DTest, AFadedLoopReturnsAtItsRestartWhenTheNewerActionHasEndedOrWasRemoved) {
  loop("up");
  for (const bool removed : {false, true}) {
    RefPtr<Animate3D> newer = Animate3D::create(animation("down"));  // kept, as a script may
    arm->runAction(newer);
    play(20);
    EXPECT_AT(hand(), 100, -100, 0);
    if (removed) arm->stopAction(newer);
    play(65);
    EXPECT_AT(hand(), 100, 100, 0) << removed;
  }
}

TEST_F(Animate3DTest, APauseDoesNotCountAsTheEndOfTheNewerAction) {
  loop("down");
  loop("up");
  play(20);
  for (int i = 0; i < 35; ++i) {  // one of these pauses ends with the older loop's restart
    arm->pause();
    play(3);
    arm->resume();
    play(1);
  }
  EXPECT_AT(hand(), 100, 100, 0);
}

TEST_F(Animate3DTest, AKeptActionThatIsRunAgainIsTheNewest) {
  RefPtr<Action> up = RepeatForever::create(Animate3D::create(animation("up")));
  arm->runAction(up);
  loop("down");
  play(20);
  arm->runAction(up);
  play(13);
  EXPECT_AT(hand(), 100, 100, 0);

  arm->stopAllActions();  // the other one ends with that
  play(1);
  loop("down");
  play(2);
  EXPECT_AT(hand(), 100, -100, 0);
}

}  // namespace
