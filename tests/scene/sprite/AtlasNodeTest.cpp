#include "engine/scene/sprite/AtlasNode.h"

#include "engine/renderer/texture/Texture2D.h"
#include "engine/renderer/texture/TextureAtlas.h"
#include "engine/scene/core/Scene.h"
#include "tests/support/EngineTest.h"

using namespace engine;

namespace {

class Tiles : public AtlasNode {
 public:
  Tiles(int width, int height, int tileWidth, int tileHeight) {
    auto texture = RefPtr<Texture2D>::adopt(new Texture2D);
    std::vector<Color4B> pixels(std::size_t(width * height), Color4B::WHITE);
    texture->initWithData(pixels.data(), width * height * 4, PixelFormat::RGBA8888, width, height);
    initWithTexture(texture, tileWidth, tileHeight, 2);
    autorelease();
  }
  void updateAtlasValues() override {
    for (int i = 0; i < 2; ++i) {
      PositionColorTexQuad quad;
      float left = float(i) * 20;
      quad.bottomLeft.position = {left, 0, 0};
      quad.bottomRight.position = {left + 10, 0, 0};
      quad.topLeft.position = {left, 10, 0};
      quad.topRight.position = {left + 10, 10, 0};
      for (auto* corner : {&quad.topLeft, &quad.bottomLeft, &quad.topRight, &quad.bottomRight})
        corner->color = Color4B(displayedColor);
      textureAtlas->updateQuad(&quad, i);
    }
  }
  std::pair<int, int> items() const { return {itemsPerRow, itemsPerColumn}; }
};

using AtlasNodeTest = EngineTest;

}  // namespace

TEST_F(AtlasNodeTest, CountsWholeTilesInItsTexture) {
  EXPECT_EQ((new Tiles(256, 64, 16, 32))->items(), std::pair(16, 2));
  EXPECT_EQ((new Tiles(256, 64, 24, 24))->items(), std::pair(10, 2));
  EXPECT_FALSE(AtlasNode::create("missing.png", 8, 8, 1));
  EXPECT_FALSE((new Tiles(8, 8, 0, 8))->getTexture());
}

TEST_F(AtlasNodeTest, DrawsTheFirstQuads) {
  auto* tiles = new Tiles(8, 8, 8, 8);
  tiles->setColor(Color3B::RED);
  tiles->updateAtlasValues();
  tiles->setPosition(100, 100);
  scene->addChild(tiles);
  frame();
  EXPECT_COLOR(Color4B::RED, pixel(105, 105));
  EXPECT_COLOR(Color4B::RED, pixel(125, 105));
  tiles->setQuadsToDraw(1);
  frame();
  EXPECT_COLOR(Color4B::BLACK, pixel(125, 105));
  tiles->setQuadsToDraw(1000);
  tiles->setTextureAtlas(nullptr);
  frame();
}

TEST_F(AtlasNodeTest, MultipliesItsColourByTheOpacityButRemembersIt) {
  auto* tiles = new Tiles(8, 8, 8, 8);
  tiles->setOpacityModifyRGB(true);
  tiles->setOpacity(128);
  tiles->setColor({255, 100, 0});
  EXPECT_EQ(tiles->getDisplayedColor(), Color3B(128, 50, 0));
  EXPECT_EQ(tiles->getColor(), Color3B(255, 100, 0));
  tiles->setOpacity(255);
  EXPECT_EQ(tiles->getDisplayedColor(), Color3B(255, 100, 0));
}
