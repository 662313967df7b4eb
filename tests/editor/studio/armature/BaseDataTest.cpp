/*
 * Checks how the armature records subtract, copy and turn into a matrix and back, with each test
 * building its own records.
 */
#include "engine/editor/studio/armature/BaseData.h"

#include <gtest/gtest.h>

#include "engine/editor/studio/armature/AnimationData.h"
#include "engine/editor/studio/armature/ArmatureTransformHelper.h"

using namespace engine;
using namespace studio;

TEST(ArmatureRecords, ADifferenceTurnsTheShortWayOnlyWhenAskedAndAddsWholeTurns) {
  const struct {
    bool limit;
    float turns, skewX, skewY;
  } cases[] = {{true, 0, 0.2832f, -0.2832f}, {false, 0, -6, 6}, {false, 1, 0.2832f, -0.2832f}};
  for (const auto& each : cases) {
    BaseData from, to, change;
    from.skewX = to.skewY = 3;
    from.skewY = to.skewX = -3;
    // From 3 to -3 is -6, and one full turn of 6.2832 on top gives 0.2832. A whole turn counts up
    // on skewX but down on skewY, where 6 becomes -0.2832.
    to.tweenRotate = each.turns;
    change.subtract(&from, &to, each.limit);
    EXPECT_NEAR(each.skewX, change.skewX, 1e-4);
    EXPECT_NEAR(each.skewY, change.skewY, 1e-4);
  }
}

TEST(ArmatureRecords, ADifferenceThatHadAColourKeepsOne) {
  BaseData plain, tinted, change;
  tinted.r = 55;
  // Red starts at 255, so 55 differs by -200, but it counts only once the colour flag is set. The
  // calls share one result on purpose: its flag has to outlive the last call, where neither side
  // has one.
  change.subtract(&plain, &tinted, true);
  EXPECT_EQ(0, change.r);
  tinted.isUseColorInfo = true;
  change.subtract(&plain, &tinted, true);
  EXPECT_EQ(-200, change.r);
  change.subtract(&plain, &plain, true);
  EXPECT_TRUE(change.isUseColorInfo);
}

TEST(ArmatureRecords, ACopiedKeyFrameTakesTheCurveButNeitherNumberNorEvent) {
  FrameData source, copy;
  source.x = 4;
  source.easingParams = {1, 2, 3};
  source.frameID = 9;
  source.strEvent = "step";
  copy.copy(&source);
  EXPECT_EQ(4, copy.x);
  EXPECT_EQ(source.easingParams, copy.easingParams);
  EXPECT_EQ(0, copy.frameID);
  EXPECT_EQ("", copy.strEvent);
}

TEST(ArmatureRecords, APoseComesBackFromItsMatrix) {
  // -0.5 mirrors skewX and makes a plain rotation, 0.3 a real skew.
  for (float skewY : {-0.5f, 0.3f}) {
    const Pose pose{.x = 10, .y = 20, .skewX = 0.5f, .skewY = skewY, .scaleX = 2, .scaleY = 3};
    Mat4 matrix;
    Pose back;
    ArmatureTransformHelper::nodeToMatrix(pose, matrix);
    ArmatureTransformHelper::matrixToNode(matrix, back);
    for (auto field : {&Pose::x, &Pose::y, &Pose::skewX, &Pose::skewY, &Pose::scaleX, &Pose::scaleY})
      EXPECT_NEAR(pose.*field, back.*field, 1e-5);
  }
}
