#include "engine/actions/TransformActions.h"

#include "engine/actions/CompositeActions.h"
#include "engine/scene/core/Node.h"
#include "tests/actions/ActionTest.h"

using namespace engine;

namespace {

class TransformActions : public ActionTest {};

}  // namespace

TEST_F(TransformActions, PositionActionsAddUpWithEachOtherAndWithTheScript) {
  auto right = MoveBy::create(1, {100, 0}), up = MoveBy::create(1, {0, 50});
  right->startWithTarget(node);
  up->startWithTarget(node);
  right->update(0.5f);
  up->update(0.5f);
  node->setPosition(node->getPosition() + Vec2(7, 7));
  right->update(1);
  up->update(1);
  EXPECT_EQ(node->getPosition(), Vec2(107, 57));
}

TEST_F(TransformActions, PathsPassTheirPoints) {
  BezierConfig curve{.endPosition = {100, 0}, .controlPoint1 = {0, 80}, .controlPoint2 = {100, 80}};
  struct Case {
    const char* name;
    FiniteTimeAction* action;
    float time;
    Vec2 position;
  };
  const Case cases[] = {
      {"move by", MoveBy::create(2, {10, 20}), 0.5f, {15, 20}},
      {"move to", MoveTo::create(2, {10, 20}), 0.5f, {10, 15}},
      {"jump by, top", JumpBy::create(1, {100, 0}, 50, 2), 0.25f, {35, 60}},
      {"jump by, down", JumpBy::create(1, {100, 0}, 50, 2), 0.5f, {60, 10}},
      {"jump by, end", JumpBy::create(1, {100, 0}, 50, 2), 1, {110, 10}},
      {"jump to, end", JumpTo::create(1, {100, 0}, 50, 2), 1, {100, 0}},
      {"jump less than never", JumpBy::create(1, {100, 0}, 50, -1), 0.3f, {10, 10}},
      {"curve by", BezierBy::create(1, curve), 0.5f, {60, 70}},
      {"curve to", BezierTo::create(1, curve), 1, {100, 0}},
  };
  for (const Case& c : cases) {
    node->setPosition(10, 10);
    run(c.action, c.time);
    EXPECT_TRUE(near(node->getPosition(), c.position))
        << c.name << ' ' << node->getPositionX() << ' ' << node->getPositionY();
    node->setPosition(10, 10);
    run(c.action->clone(), c.time);
    EXPECT_TRUE(near(node->getPosition(), c.position)) << c.name << ", clone";
  }
}

TEST_F(TransformActions, WhatHasAReverseComesBack) {
  BezierConfig curve{.endPosition = {90, 10}, .controlPoint1 = {0, 80}, .controlPoint2 = {60, 70}};
  for (FiniteTimeAction* action : std::initializer_list<FiniteTimeAction*>{
           MoveBy::create(1, {10, 20}), MoveTo::create(1, {10, 20}), JumpBy::create(1, {10, 20}, 5, 2),
           BezierBy::create(1, curve), RotateBy::create(1, 10, 20), SkewBy::create(1, 10, 20),
           ScaleBy::create(1, 2, 4)}) {
    run(action, 1);
    run(action->reverse(), 1);
    EXPECT_TRUE(near(node->getPosition(), {0, 0}));
    EXPECT_FLOAT_EQ(node->getRotationSkewX() + node->getSkewY(), 0);
    EXPECT_FLOAT_EQ(node->getScaleY(), 1);
  }
  EXPECT_FALSE(RotateTo::create(1, 90)->reverse());
  EXPECT_FALSE(ScaleTo::create(1, 2)->reverse());
}

TEST_F(TransformActions, RotateToTakesTheShorterWayWithOneCorrection) {
  struct Case {
    float from, to, middle;
  };
  for (const Case& c : {Case{350, 10, 360}, {10, 350, 0}, {0, 720, 180}, {400, 90, 65}, {-400, -90, -65}}) {
    node->setRotation(c.from);
    run(RotateTo::create(1, c.to), 0.5f);
    EXPECT_FLOAT_EQ(node->getRotation(), c.middle) << c.from << " to " << c.to;
  }
  node->setRotation3D({0, 0, 0});
  run(RotateBy::create(1, Vec3(10, 20, 30)), 0.5f);
  EXPECT_EQ(node->getRotation3D(), Vec3(5, 10, 15));
}

TEST_F(TransformActions, SkewStartsWithinHalfATurnInXAndAWholeOneInY) {
  node->setSkewX(200);
  node->setSkewY(200);
  run(SkewTo::create(1, 40, 220), 0.5f);
  EXPECT_FLOAT_EQ(node->getSkewX(), 30);
  EXPECT_FLOAT_EQ(node->getSkewY(), 210);
}

TEST_F(TransformActions, ScaleByCountsFromTheScaleAtTheStart) {
  node->setScale(2, 3);
  run(ScaleBy::create(1, 2, 1), 0.5f);
  EXPECT_FLOAT_EQ(node->getScaleX(), 3);
  EXPECT_FLOAT_EQ(node->getScaleY(), 3);
  run(ScaleBy::create(1, 0), 1);
  run(ScaleBy::create(1, 0)->reverse(), 1);
  EXPECT_EQ(node->getScaleX(), 0);  // and no not-a-number
}

TEST_F(TransformActions, AnActionOutlivesItsNodeAndWorksAgainOnAnother) {
  auto move = RefPtr<MoveBy>(MoveBy::create(1, {10, 0}));
  {
    auto first = RefPtr<Node>::adopt(new Node);
    move->startWithTarget(first);
  }
  move->update(0.5f);
  run(move, 1);
  EXPECT_EQ(node->getPositionX(), 10);
}
