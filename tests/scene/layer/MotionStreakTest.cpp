#include "engine/scene/layer/MotionStreak.h"

#include "engine/renderer/image/Image.h"
#include "engine/renderer/texture/Texture2D.h"
#include "engine/scene/core/Scene.h"
#include "engine/scene/layer/LayerColor.h"
#include "tests/support/EngineTest.h"

using namespace engine;

namespace {

class MotionStreakTest : public EngineTest {
 protected:
  MotionStreakTest() {
    auto texture = RefPtr<Texture2D>::adopt(new Texture2D);
    texture->initWithData(&Color4B::WHITE, 4, PixelFormat::RGBA8888, 1, 1);
    streak = MotionStreak::create(1, 3, 20, Color3B::RED, texture);
    scene->addChild(streak);
  }
  void move(float from, float to) {  // ten steps in half a second
    for (int i = 0; i <= 10; ++i) {
      streak->setPosition({from + (to - from) * float(i) / 10, 100});
      frame(0.05);
    }
  }
  MotionStreak* streak;
};

}  // namespace

TEST_F(MotionStreakTest, FollowsItsPositionAndFades) {
  frame();
  EXPECT_FALSE(streak->isStartingPositionInitialized());
  move(100, 300);
  int old = pixel(110, 100).r, young = pixel(290, 100).r;
  EXPECT_TRUE(old > 80 && old < 150 && young > 220) << old << " " << young;
  EXPECT_COLOR(pixel(200, 91), pixel(200, 108));
  EXPECT_COLOR(Color4B::BLACK, pixel(200, 89));
  EXPECT_COLOR(Color4B::BLACK, pixel(200, 111));
  EXPECT_EQ(streak->getPosition(), Vec2(300, 100));
  EXPECT_TRUE(streak->getNodeToParentTransform() == Mat4::IDENTITY);
  frames(21, 0.05);  // a point that rests adds nothing
  EXPECT_COLOR(Color4B::BLACK, pixel(290, 100));
}

TEST_F(MotionStreakTest, GoesOnWhenItIsAddedAgain) {
  const RefPtr<MotionStreak> kept = streak;
  move(100, 200);
  streak->removeFromParent();
  scene->addChild(streak);
  move(200, 300);
  EXPECT_GT(pixel(290, 100).r, 200);
  frames(21, 0.05);
  EXPECT_COLOR(Color4B::BLACK, pixel(150, 100));
}

TEST_F(MotionStreakTest, IsTintedAndResetAsAWhole) {
  streak->setFastMode(false);
  move(100, 300);
  streak->tintWithColor(Color3B::GREEN);
  frame(0.001);
  EXPECT_EQ(pixel(200, 100).r, 0);
  EXPECT_GT(pixel(200, 100).g, 100);
  streak->reset();
  frame(0.001);
  EXPECT_COLOR(Color4B::BLACK, pixel(200, 100));
}

TEST_F(MotionStreakTest, ASoftPictureDarkensNothing) {
  const Color4B soft(128, 128, 128, 128);  // white, multiplied by its alpha
  auto image = RefPtr<Image>::adopt(new Image);
  image->initWithRawData(&soft.r, 4, 1, 1, 8, true);
  auto picture = RefPtr<Texture2D>::adopt(new Texture2D);
  picture->initWithImage(image);
  scene->addChild(LayerColor::create(Color4B::WHITE), -1);
  streak->setTexture(picture);
  streak->tintWithColor(Color3B::WHITE);
  move(100, 300);
  for (int x : {110, 200, 290}) EXPECT_COLOR(Color4B::WHITE, pixel(x, 100)) << x;
}

TEST_F(MotionStreakTest, SomethingMustBeThereToShow) {
  EXPECT_FALSE(MotionStreak::create(1, 1, 1, Color3B::RED, "missing.png"));
  EXPECT_FALSE(MotionStreak::create(1, 1, 1, Color3B::RED, nullptr));
  for (float fade : {0.0f, -1.0f, 1e30f}) {
    auto* odd = MotionStreak::create(fade, -1, 10, Color3B::RED, streak->getTexture());
    scene->addChild(odd);
    odd->setPosition(50, 50);
    frame();
    odd->setPosition(90, 50);
    frame();
  }
}
