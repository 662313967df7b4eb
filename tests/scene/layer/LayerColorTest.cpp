#include "engine/scene/layer/LayerColor.h"

#include "engine/scene/core/Scene.h"
#include "engine/scene/layer/LayerGradient.h"
#include "tests/support/EngineTest.h"

using namespace engine;

namespace {

using LayerColorTest = EngineTest;

}  // namespace

TEST_F(LayerColorTest, FillsItsRectangleAndMixesWithWhatIsBehind) {
  scene->addChild(LayerColor::create(Color4B::BLUE));
  auto* layer = LayerColor::create({255, 0, 0, 128}, 100, 50);
  layer->setPosition(50, 100);
  scene->addChild(layer);
  frame();
  EXPECT_COLOR(Color4B(128, 0, 127, 191), pixel(51, 101));
  EXPECT_COLOR(Color4B(128, 0, 127, 191), pixel(149, 149));
  EXPECT_COLOR(Color4B::BLUE, pixel(49, 120));
  layer->changeWidth(30);
  layer->setOpacity(255);
  layer->setColor(Color3B::GREEN);
  frame();
  EXPECT_EQ(layer->getContentSize(), Size(30, 50));
  EXPECT_COLOR(Color4B::GREEN, pixel(79, 149));
  EXPECT_COLOR(Color4B::BLUE, pixel(81, 120));
}

TEST_F(LayerColorTest, InFrontOfTheWindowItLooksAsNearAsItIs) {
  auto* layer = LayerColor::create(Color4B::RED, 100, 100);
  layer->setPosition(190, 110);
  layer->setPositionZ(100);  // then it is 157 wide
  scene->addChild(layer);
  frame();
  EXPECT_COLOR(Color4B::RED, pixel(165, 160));
  EXPECT_COLOR(Color4B::BLACK, pixel(155, 160));
}

TEST_F(LayerColorTest, AGradientGoesAlongItsVector) {
  auto* layer = LayerGradient::create(Color4B::WHITE, Color4B::BLACK);
  scene->addChild(layer);
  // What shows in the corners, lower left first.
  struct {
    Vec2 along;
    bool compressed;
    int corners[4];
  } cases[] = {
      {{0, -1}, true, {0, 0, 255, 255}},   {{1, 0}, true, {255, 0, 255, 0}},     {{1, 0}, false, {218, 37, 218, 37}},
      {{1, 1}, false, {255, 128, 128, 0}}, {{0, 0}, true, {255, 255, 255, 255}},
  };
  for (auto& [along, compressed, corners] : cases) {
    layer->setVector(along);
    layer->setCompressedInterpolation(compressed);
    frame();
    for (int i = 0; i < 4; ++i) {
      auto grey = std::uint8_t(corners[i]);
      EXPECT_COLOR(Color4B(grey, grey, grey, 255), pixel(i & 1 ? 479 : 0, i & 2 ? 319 : 0)) << along.x << " " << i;
    }
  }
}

TEST_F(LayerColorTest, TheEndsOfAGradientFadeApartAndTogether) {
  auto* layer = LayerGradient::create(Color4B::RED, Color4B::GREEN);
  scene->addChild(layer);
  layer->setStartOpacity(0);
  frame();
  EXPECT_COLOR(Color4B::BLACK, pixel(10, 319));
  EXPECT_COLOR(Color4B::GREEN, pixel(10, 0));
  layer->setOpacity(128);
  layer->setEndColor(Color3B::BLUE);
  frame();
  EXPECT_NEAR(128, pixel(10, 0).b, 2);
}
