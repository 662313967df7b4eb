// One picture of all that draws without a sprite sheet, to be looked at: pictures/scene.png beside the test program.
#include <cmath>

#include "engine/actions/VertexGridEffects.h"
#include "engine/renderer/gl/gl.h"
#include "engine/renderer/texture/Texture2D.h"
#include "engine/scene/core/Scene.h"
#include "engine/scene/draw/DrawNode.h"
#include "engine/scene/layer/LayerGradient.h"
#include "engine/scene/layer/MotionStreak.h"
#include "engine/scene/layer/ProgressTimer.h"
#include "engine/scene/offscreen/ClippingNode.h"
#include "engine/scene/offscreen/ClippingRectangleNode.h"
#include "engine/scene/offscreen/NodeGrid.h"
#include "engine/scene/offscreen/RenderTexture.h"
#include "engine/scene/sprite/Sprite.h"
#include "tests/support/EngineTest.h"

using namespace engine;

namespace {

class PictureTest : public EngineTest {
 protected:
  // A board of squares with a ring, transparent outside of it.
  static Texture2D* board() {
    std::vector<Color4B> pixels;
    for (int y = 0; y < 64; ++y)
      for (int x = 0; x < 64; ++x) {
        float far = std::hypot(float(x) - 31.5f, float(y) - 31.5f);
        Color4B color = (x / 8 + y / 8) % 2 ? Color4B(250, 200, 60, 255) : Color4B(60, 120, 220, 255);
        pixels.push_back(far > 31 ? Color4B(0, 0, 0, 0) : far > 27 ? Color4B::WHITE : color);
      }
    auto* texture = new Texture2D;
    texture->autorelease();
    texture->initWithData(pixels.data(), 64 * 64 * 4, PixelFormat::RGBA8888, 64, 64);
    return texture;
  }
  static DrawNode* star() {
    auto* node = DrawNode::create();
    for (int i = 0; i < 5; ++i) {
      auto at = [&](float turn, float radius) {
        return Vec2(std::sin(turn * 1.2566f) * radius, std::cos(turn * 1.2566f) * radius);
      };
      float turn = float(i);
      node->drawTriangle({}, at(turn, 42), at(turn + 0.5f, 18), {1, 1, 1, 1});
      node->drawTriangle({}, at(turn, 42), at(turn - 0.5f, 18), {1, 1, 1, 1});
    }
    return node;
  }
  template <class T>
  T* put(T* node, float x, float y) {
    node->setPosition(x, y);
    scene->addChild(node);
    return node;
  }
};

}  // namespace

TEST_F(PictureTest, EverythingTogetherInOneScene) {
  put(LayerColor::create({40, 44, 60, 255}), 0, 0);
  auto* gradient = LayerGradient::create({250, 120, 80, 255}, {80, 40, 160, 0}, {1, -1});
  gradient->setContentSize({140, 90});
  put(gradient, 10, 220);

  auto* shapes = put(DrawNode::create(), 160, 220);
  shapes->drawDot({20, 70}, 14, {1, 0.4f, 0.4f, 1});
  shapes->drawSegment({50, 60}, {120, 80}, 6, {0.4f, 1, 0.6f, 1});
  const Vec2 house[] = {{10, 5}, {50, 5}, {50, 30}, {30, 48}, {10, 30}};
  shapes->drawPolygon(house, 5, {0.3f, 0.5f, 0.9f, 1}, 2, {1, 1, 1, 1});
  shapes->drawCircle({85, 25}, 20, 0, 24, true, {1, 1, 0, 1});
  shapes->drawCubicBezier({110, 5}, {120, 60}, {130, -20}, {145, 45}, 30, {1, 1, 1, 1});
  for (int i = 0; i < 6; ++i) shapes->drawPoint({60 + float(i) * 12, 50}, 4, {1, 0.6f, 1, 1});

  auto* clip = ClippingNode::create(star());
  clip->addChild(Sprite::createWithTexture(board()));
  clip->getChildren()[0]->setScale(1.5f);
  put(clip, 360, 265);
  auto* hole = ClippingNode::create(star());
  hole->setInverted(true);
  hole->addChild(Sprite::createWithTexture(board()));
  hole->getChildren()[0]->setScale(1.3f);
  put(hole, 435, 265);

  auto* texture = put(RenderTexture::create(90, 90, PixelFormat::RGBA8888, GL_DEPTH24_STENCIL8_OES), 55, 160);
  texture->beginWithClear(0, 0.3f, 0.3f, 1);
  auto* inside = Sprite::createWithTexture(board());
  inside->setPosition(30, 30);
  inside->visit();
  auto* clipInside = ClippingNode::create(star());
  clipInside->addChild(LayerColor::create({255, 255, 255, 200}));
  clipInside->setPosition(60, 60);
  clipInside->visit();
  texture->end();

  auto* window = ClippingRectangleNode::create(Rect(0, 0, 60, 40));
  window->addChild(Sprite::createWithTexture(board()));
  put(window, 115, 140);

  for (int i = 0; i < 6; ++i) {
    auto* timer = put(ProgressTimer::create(Sprite::createWithTexture(board())), 45 + float(i) * 78, 45);
    if (i >= 2) timer->setType(ProgressTimer::Type::BAR);
    timer->setReverseDirection(i % 2);
    if (i == 2 || i == 3) {
      timer->setMidpoint({0, 0});
      timer->setBarChangeRate({1, 0});
    }
    timer->setPercentage(65);
  }

  auto* grid = NodeGrid::create();
  auto* waved = Sprite::createWithTexture(board());
  waved->setPosition(430, 160);
  grid->addChild(waved);
  scene->addChild(grid);
  grid->runAction(Waves::create(2, {32, 24}, 3, 5, true, true));

  auto plain = RefPtr<Texture2D>::adopt(new Texture2D);
  plain->initWithData(&Color4B::WHITE, 4, PixelFormat::RGBA8888, 1, 1);
  auto* streak = MotionStreak::create(1.2f, 2, 16, {120, 255, 200}, plain);
  scene->addChild(streak);
  for (int i = 0; i < 60; ++i) {
    float t = float(i) / 60;
    streak->setPosition({200 + 180 * t, 150 + 40 * std::sin(t * 9)});
    frame();
  }
  capture("scene.png");
  const Color4B back(40, 44, 60, 255), blue(60, 120, 220, 255), yellow(250, 200, 60, 255);
  const std::pair<Vec2, Color4B> seen[] = {
      {{180, 290}, {255, 102, 102, 255}},  // a disc
      {{354, 259}, yellow},
      {{360, 235}, back},             // in the star, beside it
      {{15, 200}, {0, 77, 77, 255}},  // the render texture
      {{117, 142}, yellow},
      {{112, 142}, back},  // cut off at the left
      {{50, 65}, yellow},
      {{35, 60}, back},  // swept, not yet
      {{180, 45}, blue},
      {{225, 45}, back},     // the bar and its rest
      {{430, 165}, yellow},  // through the grid
  };
  for (auto& [place, color] : seen) EXPECT_COLOR(color, pixel(place.x, place.y)) << place.x << " " << place.y;
}
