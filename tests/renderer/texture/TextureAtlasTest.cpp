#include "engine/renderer/texture/TextureAtlas.h"

#include <functional>
#include <vector>

#include "engine/director/Director.h"
#include "engine/renderer/gl/GLProgram.h"
#include "engine/renderer/gl/GLProgramCache.h"
#include "engine/renderer/gl/gl.h"
#include "engine/renderer/queue/Renderer.h"
#include "engine/renderer/texture/Texture2D.h"
#include "tests/support/EngineTest.h"

using namespace engine;

namespace {

PositionColorTexQuad numbered(int number) {
  PositionColorTexQuad quad;
  quad.topLeft.position.x = float(number);
  return quad;
}

std::vector<int> numbersIn(TextureAtlas& atlas) {
  std::vector<int> numbers;
  for (int i = 0; i < atlas.getTotalQuads(); ++i) numbers.push_back(int(atlas.getQuads()[i].topLeft.position.x));
  return numbers;
}

TEST_F(EngineTest, EditingMovesTheQuadsOfAnAtlas) {
  struct Case {
    const char* name;
    std::function<void(TextureAtlas&)> edit;
    std::vector<int> expected;
  };
  const PositionColorTexQuad nine = numbered(9);
  const Case cases[] = {
      {"insert first", [&](auto& atlas) { atlas.insertQuad(&nine, 0); }, {9, 0, 1, 2, 3, 4}},
      {"insert one of its own", [&](auto& atlas) { atlas.insertQuad(atlas.getQuads() + 4, 1); }, {0, 4, 1, 2, 3, 4}},
      {"insert past the end", [&](auto& atlas) { atlas.insertQuad(&nine, 6); }, {0, 1, 2, 3, 4}},
      {"update past the end", [&](auto& atlas) { atlas.updateQuad(&nine, 6); }, {0, 1, 2, 3, 4, 0, 9}},
      {"update past the capacity", [&](auto& atlas) { atlas.updateQuad(&nine, 8); }, {0, 1, 2, 3, 4}},
      {"remove the last", [](auto& atlas) { atlas.removeQuadAtIndex(4); }, {0, 1, 2, 3}},
      {"remove one that is not there", [](auto& atlas) { atlas.removeQuadAtIndex(-1); }, {0, 1, 2, 3, 4}},
      {"remove two", [](auto& atlas) { atlas.removeQuadsAtIndex(1, 2); }, {0, 3, 4}},
      {"remove too many", [](auto& atlas) { atlas.removeQuadsAtIndex(3, 9); }, {0, 1, 2}},
      {"move down", [](auto& atlas) { atlas.moveQuadsFromIndex(3, 1, 1); }, {0, 3, 1, 2, 4}},
      {"move up", [](auto& atlas) { atlas.moveQuadsFromIndex(1, 1, 3); }, {0, 2, 3, 1, 4}},
      {"make a gap",
       [](auto& atlas) {
         atlas.moveQuadsFromIndex(1, 3);
         atlas.increaseTotalQuadsWith(2);
       },
       {0, 1, 2, 1, 2, 3, 4}},
      {"shrink", [](auto& atlas) { atlas.resizeCapacity(2); }, {0, 1}},
      {"an impossible size", [](auto& atlas) { EXPECT_FALSE(atlas.resizeCapacity(-1)); }, {0, 1, 2, 3, 4}},
  };
  for (auto& [name, edit, expected] : cases) {
    SCOPED_TRACE(name);
    auto atlas = RefPtr<TextureAtlas>::adopt(new TextureAtlas);
    ASSERT_TRUE(atlas->initWithTexture(nullptr, 8));
    for (int i = 0; i < 5; ++i) {
      auto quad = numbered(i);
      atlas->updateQuad(&quad, i);
    }
    edit(*atlas);
    EXPECT_EQ(numbersIn(*atlas), expected);
  }
}

TEST_F(EngineTest, AnAtlasDrawsTheQuadsThatWereAskedForHoweverFarBack) {
  const Color4B white = Color4B::WHITE;
  auto texture = RefPtr<Texture2D>::adopt(new Texture2D);
  texture->initWithData(&white, 4, PixelFormat::RGBA8888, 1, 1);
  auto atlas = RefPtr<TextureAtlas>::adopt(new TextureAtlas);
  ASSERT_TRUE(atlas->initWithTexture(texture, 20000));
  auto put = [&](int index, float x, const Color4B& color) {
    const PositionColorTexQuad quad = {
        {{x, 50, 0}, color, {}}, {{x, 0, 0}, color, {}}, {{x + 50, 50, 0}, color, {}}, {{x + 50, 0, 0}, color, {}}};
    atlas->updateQuad(&quad, index);
  };
  put(100, 0, Color4B::RED);
  put(19998, 100, Color4B::GREEN);
  put(19999, 200, Color4B::BLUE);
  auto colorAt = [](int x) {
    Color4B color;
    glReadPixels(x, 25, 1, 1, GL_RGBA, GL_UNSIGNED_BYTE, &color);
    return color;
  };

  auto program = GLProgramCache::getInstance()->getGLProgram("ShaderPositionTextureColor");
  program->use();
  program->setUniformsForBuiltins(Mat4::IDENTITY);
  auto renderer = director->getRenderer();
  renderer->resetCounters();
  atlas->drawNumberOfQuads(1, 19998);
  EXPECT_COLOR(Color4B::GREEN, colorAt(125));
  EXPECT_COLOR(Color4B(0, 0, 0, 255), colorAt(225));
  EXPECT_EQ(renderer->getBatchCount(), 1);
  EXPECT_EQ(renderer->getVertexCount(), 6);

  put(19999, 300, Color4B::BLUE);
  atlas->drawQuads();
  EXPECT_COLOR(Color4B::RED, colorAt(25));
  EXPECT_COLOR(Color4B::BLUE, colorAt(325));

  for (float x : {1000, 400}) {  // where they were measured they need not stay
    for (int index = 9000; index < 11000; ++index) put(index, x, Color4B::WHITE);
    for (int again = 0; again < 2; ++again) {
      glClear(GL_COLOR_BUFFER_BIT);
      atlas->drawShowingQuads(director->getProjectionModelViewMatrix());
      EXPECT_COLOR(x < 480 ? Color4B::WHITE : Color4B::BLACK, colorAt(425));
      EXPECT_COLOR(Color4B::BLUE, colorAt(325));
    }
  }
}

}  // namespace
