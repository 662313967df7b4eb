// Instant actions, speed, following, tweens, splines, cameras, animations.
#include "engine/actions/ActionTween.h"
#include "engine/actions/Animate.h"
#include "engine/actions/CameraActions.h"
#include "engine/actions/CompositeActions.h"
#include "engine/actions/Follow.h"
#include "engine/actions/InstantActions.h"
#include "engine/actions/Speed.h"
#include "engine/actions/SplineActions.h"
#include "engine/actions/TransformActions.h"
#include "engine/director/Director.h"
#include "engine/events/EventCustom.h"
#include "engine/events/EventDispatcher.h"
#include "engine/renderer/texture/TextureCache.h"
#include "engine/scene/core/Scene.h"
#include "engine/scene/sprite/Sprite.h"
#include "engine/scene/sprite/SpriteFrame.h"
#include "tests/actions/ActionTest.h"

using namespace engine;

namespace {

class OtherActions : public ActionTest {};

PointArray* path(std::initializer_list<Vec2> points) {
  PointArray* array = PointArray::create(8);
  array->setControlPoints(points);
  return array;
}

}  // namespace

// ---- Instant actions ----

TEST_F(OtherActions, InstantActionsWaitForTheNextFrame) {
  scene->addChild(node);
  node->runAction(Sequence::create(Hide::create(), Place::create({3, 4})));
  EXPECT_TRUE(node->isVisible());
  frame();
  EXPECT_FALSE(node->isVisible());
  EXPECT_EQ(node->getPosition(), Vec2(3, 4));
  node->runAction(ToggleVisibility::create()->reverse());
  frame();
  EXPECT_TRUE(node->isVisible());
}

TEST_F(OtherActions, RemoveSelfLeavesNothingRunning) {
  scene->addChild(node);
  node->runAction(RepeatForever::create(MoveBy::create(1, {10, 0})));
  node->runAction(RemoveSelf::create());
  frame();
  EXPECT_FALSE(node->getParent());
  EXPECT_EQ(node->getNumberOfRunningActions(), 0);
}

TEST_F(OtherActions, FlipsAreForSpritesOnly) {
  auto sprite = Sprite::create();
  auto flip = FlipX::create(true);
  flip->startWithTarget(sprite);
  flip->step(0);
  EXPECT_TRUE(sprite->isFlippedX());
  flip->reverse()->startWithTarget(node);
  flip->startWithTarget(node);
  flip->step(0);
}

TEST_F(OtherActions, ACallGetsItsNodeAndMayEndItself) {
  Node* called = nullptr;
  scene->addChild(node);
  node->runAction(CallFuncN::create([&](Node* target) {
                    called = target;
                    target->removeFromParent();
                  })->clone());
  frame();
  EXPECT_EQ(called, node);
}

// ---- Speed and Follow ----

TEST_F(OtherActions, SpeedScalesTheClockOfItsAction) {
  auto speed = Speed::create(MoveBy::create(2, {100, 0}), 2);
  speed->startWithTarget(node);
  speed->step(0.5f);
  speed->step(0.5f);
  EXPECT_EQ(node->getPositionX(), 50);
  speed->setSpeed(0.5f);
  speed->step(1);
  EXPECT_EQ(node->getPositionX(), 75);
  speed->setInnerAction(nullptr);
  speed->step(1);
  EXPECT_TRUE(speed->isDone());
  EXPECT_FALSE(speed->clone());
}

TEST_F(OtherActions, FollowKeepsANodeInTheMiddleAndTheWorldOnTheScreen) {
  scene->addChild(node);
  auto hero = Node::create();
  node->addChild(hero);
  struct Case {
    Rect world;
    Vec2 hero, expected;
  };
  for (const Case& c : {Case{{}, {1000, 300}, {-760, -140}},
                        {{0, 0, 1000, 500}, {100, 100}, {0, 0}},
                        {{0, 0, 1000, 500}, {950, 450}, {-520, -180}},
                        {{0, 0, 480, 500}, {950, 200}, {0, -40}},
                        {{0, 0, 100, 100}, {50, 50}, {7, 7}}}) {
    node->setPosition(7, 7);
    hero->setPosition(c.hero);
    auto follow = Follow::create(hero, c.world)->reverse();
    follow->startWithTarget(node);
    follow->step(0);
    EXPECT_EQ(node->getPosition(), c.expected) << c.world.size.width << ' ' << c.hero.x;
    EXPECT_FALSE(follow->isDone());
  }
  auto follow = Follow::create(hero);
  hero->removeFromParent();
  EXPECT_TRUE(follow->isDone());
  EXPECT_FALSE(Follow::create(nullptr));
}

// ---- Tweens ----

TEST_F(OtherActions, ATweenEndsExactlyAtItsValue) {
  struct Zoom : Node, ActionTweenDelegate {
    void updateTweenAction(float value, const std::string& key) override {
      zoom = value;
      name = key;
    }
    float zoom = 0;
    std::string name;
  };
  auto zoom = RefPtr<Zoom>::adopt(new Zoom);
  auto tween = ActionTween::create(2, "zoomScale", 0.1f, 0.7f);
  tween->startWithTarget(zoom);
  tween->update(1);
  EXPECT_EQ(zoom->zoom, 0.7f);
  EXPECT_EQ(zoom->name, "zoomScale");
  auto back = tween->reverse();
  back->startWithTarget(zoom);
  back->update(1);
  EXPECT_EQ(zoom->zoom, 0.1f);
  run(tween, 1);  // a node that has no such values
}

// ---- Splines ----

TEST_F(OtherActions, ASplinePassesItsPointsAndKeepsWhatOthersMove) {
  auto spline = CardinalSplineTo::create(1, path({{10, 10}, {20, 50}, {90, 0}}), 0.3f);
  for (auto [time, point] : {std::pair(0.0f, Vec2(10, 10)), {0.5f, Vec2(20, 50)}, {1.0f, Vec2(90, 0)}}) {
    node->setPosition(0, 0);
    run(spline, time);
    EXPECT_TRUE(near(node->getPosition(), point)) << time;
  }
  run(spline, 0);
  node->setPosition(node->getPosition() + Vec2(5, 0));
  spline->update(0.5f);
  EXPECT_TRUE(near(node->getPosition(), {25, 50}));
  spline->update(1);  // nobody moved it since: the shift stays
  EXPECT_TRUE(near(node->getPosition(), {95, 0}));
}

TEST_F(OtherActions, ARelativeSplineComesBackOnItsReverse) {
  auto spline = CatmullRomBy::create(1, path({{0, 0}, {10, 0}, {10, 10}}));
  auto back = static_cast<CatmullRomBy*>(spline->reverse());
  EXPECT_EQ(back->getPoints()->getControlPoints(), (std::vector<Vec2>{{0, 0}, {0, -10}, {-10, -10}}));
  node->setPosition(7, 7);
  run(spline, 1);
  EXPECT_TRUE(near(node->getPosition(), {17, 17}));
  run(back->clone(), 1);
  EXPECT_TRUE(near(node->getPosition(), {7, 7}));
}

TEST_F(OtherActions, ASplineNeedsTwoPoints) {
  EXPECT_FALSE(CatmullRomTo::create(1, path({{1, 1}})));
  EXPECT_FALSE(CardinalSplineBy::create(1, nullptr, 0));
  auto empty = RefPtr<CardinalSplineBy>::adopt(new CardinalSplineBy);  // as scripts make it
  run(empty, 0.5f);
  EXPECT_FALSE(empty->clone() || empty->reverse());
  PointArray* points = path({{1, 1}, {2, 2}});
  EXPECT_EQ(points->getControlPointAtIndex(-3), Vec2(1, 1));
  EXPECT_EQ(points->getControlPointAtIndex(9), Vec2(2, 2));
  points->replaceControlPoint({5, 5}, 7);
  points->removeControlPointAtIndex(-1);
  points->insertControlPoint({3, 3}, 99);
  EXPECT_EQ(points->getControlPoints(), (std::vector<Vec2>{{1, 1}, {2, 2}, {3, 3}}));
}

// ---- Cameras ----

TEST_F(OtherActions, AnOrbitTurnsTheNodeAroundItsAnchorPoint) {
  node->setContentSize({100, 100});
  node->setAnchorPoint({0.5f, 0.5f});
  auto orbit = OrbitCamera::create(1, 1, 0, 0, 180, 0, 0);
  run(orbit, 1);  // seen from behind: left and right change places
  Vec3 corner;
  node->getNodeToParentTransform().transformVector(0, 50, 0, 1, &corner);
  EXPECT_NEAR(corner.x, 50, 0.01f);
  EXPECT_NEAR(corner.y, 0, 0.01f);
  auto back = orbit->reverse();
  run(back, 1);
  node->getNodeToParentTransform().transformVector(0, 50, 0, 1, &corner);
  EXPECT_NEAR(corner.x, -50, 0.01f);
}

TEST_F(OtherActions, AnOrbitMayStartWhereTheEyeIs) {
  auto orbit = OrbitCamera::create(1, NAN, 0, NAN, 90, NAN, 0);
  run(orbit, 0);
  float radius, zenith, azimuth;
  orbit->sphericalRadius(&radius, &zenith, &azimuth);
  EXPECT_NEAR(radius, 1, 1e-5f);
  EXPECT_NEAR(zenith, 0, 1e-5f);
  EXPECT_NEAR(azimuth, 0, 1e-5f);
}

TEST_F(OtherActions, ACameraKeepsItsEyeUntilItHasANode) {
  auto camera = RefPtr<ActionCamera>::adopt(new ActionCamera);
  camera->setEye(1, 2, 3);
  EXPECT_EQ(camera->getEye(), Vec3(1, 2, 3));
  EXPECT_NE(static_cast<ActionCamera*>(camera->clone())->getEye(), Vec3(1, 2, 3));
}

// ---- Animations ----

namespace {

class Animations : public OtherActions {
 protected:
  SpriteFrame* picture(float x) { return SpriteFrame::createWithTexture(sprite->getTexture(), Rect(x, 0, 1, 1)); }
  Animation* animation(unsigned loops) {
    Vector<AnimationFrame*> frames;
    const ValueMap told = {{"step", Value("second")}};
    frames.pushBack(AnimationFrame::create(picture(1), 1, ValueMap()));
    frames.pushBack(AnimationFrame::create(picture(2), 2, told));
    frames.pushBack(AnimationFrame::create(picture(3), 1, ValueMap()));
    return Animation::create(frames, 0.1f, loops);
  }
  float shown(Action* action, float time) {
    action->update(time);
    return sprite->getTextureRect().origin.x;
  }
  RefPtr<Sprite> sprite = Sprite::create();
};

}  // namespace

TEST_F(Animations, FramesFollowTheirDelaysInEachLoop) {
  auto animate = Animate::create(animation(2));
  EXPECT_FLOAT_EQ(animate->getDuration(), 0.8f);
  animate->startWithTarget(sprite);
  for (auto [time, x] : {std::pair(0.0f, 1.0f), {0.1f, 1}, {0.2f, 2}, {0.4f, 3}, {0.5f, 1}, {0.9f, 3}, {1.0f, 3}})
    EXPECT_EQ(shown(animate, time), x) << time;
  auto back = animate->reverse();
  back->startWithTarget(sprite);
  for (auto [time, x] : {std::pair(0.0f, 3.0f), {0.2f, 2}, {0.4f, 1}}) EXPECT_EQ(shown(back, time), x) << time;
}

TEST_F(Animations, EachShownFrameWithInformationIsAnnounced) {
  std::vector<std::string> heard;
  auto dispatcher = director->getEventDispatcher();
  dispatcher->addCustomEventListener("CCAnimationFrameDisplayedNotification", [&](EventCustom* event) {
    auto info = static_cast<AnimationFrame::DisplayedEventInfo*>(event->getUserData());
    EXPECT_EQ(info->target, sprite);
    heard.push_back(info->userInfo->at("step").asString());
  });
  auto animate = Animate::create(animation(1));
  animate->startWithTarget(sprite);
  animate->update(0.1f);
  EXPECT_TRUE(heard.empty());
  animate->update(0.9f);  // over two frames at once
  EXPECT_EQ(heard, std::vector<std::string>{"second"});
}

TEST_F(Animations, TheEarlierFrameComesBackWhenAskedFor) {
  sprite->setSpriteFrame(picture(7));
  auto film = animation(1);
  film->setRestoreOriginalFrame(true);
  auto animate = Animate::create(film);
  animate->startWithTarget(sprite);
  EXPECT_EQ(shown(animate, 1), 3);
  animate->stop();
  EXPECT_EQ(sprite->getTextureRect().origin.x, 7);
}

TEST_F(Animations, EachBringsBackTheFrameThatItFoundThoughOthersRunToo) {
  auto started = [this](float x) {
    auto film = Animation::create();
    film->addSpriteFrame(picture(x));
    film->setRestoreOriginalFrame(true);
    RefPtr<Animate> animate = Animate::create(film);
    animate->startWithTarget(sprite);
    animate->update(0);
    return animate;
  };
  auto left = [this](const RefPtr<Animate>& ended) {
    ended->stop();
    return sprite->getTextureRect().origin.x;
  };
  sprite->setSpriteFrame(picture(7));
  auto mouth = started(5);
  EXPECT_EQ(left(started(8)), 5) << "it is still open after a hit";
  EXPECT_EQ(left(mouth), 7);

  auto step = started(1), hit = started(8);
  step->stop();
  step->startWithTarget(sprite);  // he walks on
  EXPECT_EQ(left(hit), 1);

  started(1)->dropped();
  Texture2D* costume = director->getTextureCache()->addImage(TEST_DATA "/label/digits.png");
  sprite->setTexture(costume);
  left(started(1));
  EXPECT_EQ(sprite->getTexture(), costume);
}

TEST_F(Animations, LongerOrMissingAnimationsAndOtherNodesDoNoHarm) {
  EXPECT_FALSE(Animate::create(nullptr));
  auto animate = Animate::create(Animation::create());
  animate->startWithTarget(sprite);
  animate->update(0);
  animate->setAnimation(animation(1));  // more frames than it was made for
  animate->update(1);
  animate->setAnimation(nullptr);
  animate->update(1);
  animate->stop();
  auto other = Animate::create(animation(1));
  run(other, 1);
  other->stop();
}
