/*
 * Checks that a VertexStream which outlives the game it was used in does not disturb the next one.
 * A first game draws with the stream and ends; a second one must then show its white sprite while
 * the stream still exists.
 */
#include "engine/renderer/gl/VertexStream.h"

#include "engine/renderer/texture/Texture2D.h"
#include "engine/scene/core/Scene.h"
#include "engine/scene/sprite/Sprite.h"
#include "tests/support/EngineTest.h"

using namespace engine;

namespace {

struct Game : EngineTest {
  Game() {
    const Color4B white = Color4B::WHITE;
    auto texture = RefPtr<Texture2D>::adopt(new Texture2D);
    texture->initWithData(&white, 4, PixelFormat::RGBA8888, 1, 1);
    sprite = Sprite::createWithTexture(texture);
    sprite->setScale(100);
    sprite->setPosition(240, 160);
    scene->addChild(sprite);
    frame();
  }
  // Needed because GoogleTest's class is abstract without it; the test builds its games itself.
  void TestBody() override {}
  Color4B middle() const { return pixel(240, 160); }

  Sprite* sprite;
};

TEST(VertexStreamTest, AStreamThatOutlivesItsContextLeavesTheNextOneAlone) {
  VertexStream survivor(3);
  {
    Game game;
    const PositionColorTexQuad quad{};
    survivor.update(&quad, 4);
    survivor.drawQuads(0, 1);
    EXPECT_COLOR(Color4B::WHITE, game.middle());
  }
  Game next;
  EXPECT_COLOR(Color4B::WHITE, next.middle());
}

}  // namespace
