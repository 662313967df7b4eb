#include "engine/scene/sprite/Sprite.h"

#include "engine/director/Director.h"
#include "engine/renderer/queue/Renderer.h"
#include "engine/renderer/texture/Texture2D.h"
#include "engine/scene/core/Scene.h"
#include "engine/scene/sprite/SpriteFrame.h"
#include "tests/support/EngineTest.h"

using namespace engine;

namespace {

class SpriteTest : public EngineTest {
 protected:
  // Four quarters: red green over blue white.
  Texture2D* quarters(int size = 64) {
    std::vector<Color4B> pixels;
    for (int y = 0; y < size; ++y)
      for (int x = 0; x < size; ++x) {
        bool right = x >= size / 2, low = y >= size / 2;
        pixels.push_back(low ? right ? Color4B::WHITE : Color4B::BLUE : right ? Color4B::GREEN : Color4B::RED);
      }
    auto* texture = new Texture2D;
    texture->initWithData(pixels.data(), std::ptrdiff_t(pixels.size() * 4), PixelFormat::RGBA8888, size, size);
    texture->autorelease();
    return texture;
  }
};

}  // namespace

TEST_F(SpriteTest, ShowsItsTextureAroundItsPosition) {
  auto* sprite = Sprite::createWithTexture(quarters());
  sprite->setPosition(100, 200);
  scene->addChild(sprite);
  frame();
  capture("sprite.png");
  EXPECT_COLOR(Color4B::RED, pixel(80, 220));
  EXPECT_COLOR(Color4B::GREEN, pixel(120, 220));
  EXPECT_COLOR(Color4B::BLUE, pixel(80, 180));
  EXPECT_COLOR(Color4B::WHITE, pixel(120, 180));
  EXPECT_COLOR(Color4B::BLACK, pixel(140, 200));
}
