#include "engine/scene/layer/ProgressTimer.h"

#include <cmath>

#include "engine/actions/ProgressActions.h"
#include "engine/scene/core/Scene.h"
#include "engine/scene/sprite/Sprite.h"
#include "tests/support/EngineTest.h"

using namespace engine;

namespace {

class ProgressTimerTest : public EngineTest {
 protected:
  ProgressTimerTest() {
    Sprite* sprite = Sprite::create();
    sprite->setTextureRect(Rect(0, 0, 100, 100));
    timer = ProgressTimer::create(sprite);
    timer->setPosition(200, 200);
    scene->addChild(timer);
  }
  // Which of the four quarters show: upper right, lower right, lower left, upper left.
  std::string quarters() {
    frame();
    std::string seen;
    for (Vec2 place : {Vec2(230, 240), {230, 160}, {170, 160}, {170, 240}})
      seen += pixel(place.x, place.y).r ? 'x' : '.';
    return seen;
  }
  ProgressTimer* timer;
};

}  // namespace

TEST_F(ProgressTimerTest, TheHandSweepsFromTwelveOClock) {
  for (auto [percent, seen] :
       {std::pair(0, "...."), {24, "x..."}, {25, "x..."}, {49, "xx.."}, {75, "xxx."}, {100, "xxxx"}}) {
    timer->setPercentage(float(percent));
    EXPECT_EQ(quarters(), seen) << percent;
  }
  timer->setPercentage(26);
  timer->setReverseDirection(true);
  EXPECT_EQ(quarters(), "...x");
}

TEST_F(ProgressTimerTest, ABarGrowsFromItsMidpoint) {
  timer->setType(ProgressTimer::Type::BAR);
  timer->setMidpoint({0, 0.5f});
  timer->setBarChangeRate({1, 0});
  timer->setPercentage(50);
  EXPECT_EQ(quarters(), "..xx");
  timer->setReverseDirection(true);
  EXPECT_EQ(quarters(), "xx..");
  timer->setReverseDirection(false);
  timer->setBarChangeRate({0, 1});
  timer->setMidpoint({0, 0});
  timer->setPercentage(51);
  EXPECT_EQ(quarters(), ".xx.");
}

TEST_F(ProgressTimerTest, ActionsRunItAndItStaysWithinItsRange) {
  timer->setPercentage(30);
  auto to = ProgressTo::create(1, 80);
  to->startWithTarget(timer);
  to->update(0.5f);
  EXPECT_EQ(timer->getPercentage(), 55);
  auto beyond = ProgressFromTo::create(1, 200, 0)->reverse();
  beyond->startWithTarget(timer);
  beyond->update(0.75f);
  EXPECT_EQ(timer->getPercentage(), 100);
  timer->setPercentage(NAN);
  EXPECT_EQ(timer->getPercentage(), 0);
  to->startWithTarget(scene);  // no timer
  to->update(1);
  EXPECT_FALSE(to->reverse() || ProgressTimer::create(nullptr));
}
