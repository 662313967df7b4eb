#include "engine/scene/sprite/SpriteBatchNode.h"

#include "engine/director/Director.h"
#include "engine/renderer/queue/Renderer.h"
#include "engine/renderer/texture/Texture2D.h"
#include "engine/renderer/texture/TextureAtlas.h"
#include "engine/scene/core/Scene.h"
#include "engine/scene/sprite/Sprite.h"
#include "engine/scene/sprite/SpriteFrame.h"
#include "tests/support/EngineTest.h"

using namespace engine;

class SpriteBatchNodeTest : public EngineTest {
 protected:
  SpriteBatchNodeTest() {
    std::vector<Color4B> white(16 * 16, Color4B::WHITE);
    texture = RefPtr<Texture2D>::adopt(new Texture2D);
    texture->initWithData(white.data(), 16 * 16 * 4, PixelFormat::RGBA8888, 16, 16);
    batch = SpriteBatchNode::createWithTexture(texture, 0);
    scene->addChild(batch);
  }
  ~SpriteBatchNodeTest() override {
    kept.clear();
    texture = nullptr;
  }

  Sprite* sprite(const Color3B& color = Color3B::WHITE, float x = 0, float y = 0) {
    Sprite* made = Sprite::createWithTexture(texture);
    made->setColor(color);
    made->setPosition(x, y);
    kept.push_back(made);
    return made;
  }
  std::vector<std::ptrdiff_t> indices(std::initializer_list<Sprite*> sprites) {
    std::vector<std::ptrdiff_t> all;
    for (Sprite* one : sprites) all.push_back(one->getAtlasIndex());
    return all;
  }
  using Indices = std::vector<std::ptrdiff_t>;

  RefPtr<Texture2D> texture;
  std::vector<RefPtr<Sprite>> kept;  // also once they have left their parents
  SpriteBatchNode* batch;
};

TEST_F(SpriteBatchNodeTest, DrawsItsSpritesWhereTheyStandInOneCall) {
  Sprite *parent = sprite(Color3B::RED, 100, 100), *child = sprite(Color3B::GREEN, 28, 8);
  parent->addChild(child);
  batch->addChild(parent);
  batch->addChild(sprite(Color3B::BLUE, 200, 100));
  batch->setPosition(10, 0);
  frame();
  EXPECT_EQ(1, director->getRenderer()->getBatchCount());
  EXPECT_COLOR(Color4B::RED, pixel(110, 100));
  EXPECT_COLOR(Color4B::GREEN, pixel(130, 100));
  EXPECT_COLOR(Color4B::BLUE, pixel(210, 100));

  parent->setRotation(90);
  child->setColor(Color3B::WHITE);
  frame();
  EXPECT_COLOR(Color4B::WHITE, pixel(110, 80));
  EXPECT_COLOR(Color4B::BLACK, pixel(130, 100));

  parent->setVisible(false);
  frame();
  EXPECT_COLOR(Color4B::BLACK, pixel(110, 80));
  EXPECT_COLOR(Color4B::BLACK, pixel(110, 100));
  parent->setVisible(true);
  frame();
  EXPECT_COLOR(Color4B::WHITE, pixel(110, 80));
}

TEST_F(SpriteBatchNodeTest, TheAtlasFollowsTheDrawingOrder) {
  Sprite *parent = sprite(), *under = sprite(), *over = sprite(), *last = sprite();
  batch->addChild(parent);
  batch->addChild(last);
  parent->addChild(over, 1);
  parent->addChild(under, -1);
  EXPECT_EQ((Indices{0, 1, 2, 3}), indices({parent, last, over, under}));
  frame();
  EXPECT_EQ((Indices{0, 1, 2, 3}), indices({under, parent, over, last}));
  parent->reorderChild(under, 2);
  last->setLocalZOrder(-1);
  frame();
  EXPECT_EQ((Indices{0, 1, 2, 3}), indices({last, parent, over, under}));

  batch->removeChild(last);
  EXPECT_EQ((Indices{-1, 0, 1, 2}), indices({last, parent, over, under}));
  EXPECT_EQ(3, batch->getTextureAtlas()->getTotalQuads());
  EXPECT_EQ(nullptr, last->getBatchNode());
  batch->removeAllChildren();
  EXPECT_EQ((Indices{-1, -1, -1}), indices({parent, over, under}));
  EXPECT_EQ(0, batch->getTextureAtlas()->getTotalQuads());
}

TEST_F(SpriteBatchNodeTest, GrowsWithItsSprites) {
  for (int i = 0; i < 30; ++i) batch->addChild(sprite());
  EXPECT_EQ(40, batch->getTextureAtlas()->getCapacity());
  EXPECT_EQ(30u, batch->getDescendants().size());
}

TEST_F(SpriteBatchNodeTest, RefusesWhatItCannotDraw) {
  batch->addChild(Node::create());
  batch->addChild(nullptr);
  Sprite* ofAnotherTexture = Sprite::create();
  ofAnotherTexture->setTextureRect({0, 0, 2, 2});
  batch->addChild(ofAnotherTexture);
  Sprite* withNode = sprite();
  withNode->addChild(Node::create());
  batch->addChild(withNode);
  EXPECT_EQ(0, batch->getChildrenCount());

  Sprite* member = sprite();
  batch->addChild(member);
  member->addChild(Node::create());
  EXPECT_EQ(0, member->getChildrenCount());
  batch->removeChild(sprite());
  batch->removeChild(nullptr);
  batch->removeChildAtIndex(5, true);
  batch->removeSpriteFromAtlas(sprite());
  EXPECT_EQ(1, batch->getTextureAtlas()->getTotalQuads());
  EXPECT_EQ(nullptr, SpriteBatchNode::create("missing.png"));
  EXPECT_EQ(nullptr, SpriteBatchNode::createWithTexture(nullptr));
}

TEST_F(SpriteBatchNodeTest, AnEmptySpriteMayGetItsFrameInTheBatchAndKeepsItOutside) {
  Sprite* empty = Sprite::create();
  empty->setPosition(50, 50);
  batch->addChild(empty);
  empty->setSpriteFrame(SpriteFrame::createWithTexture(texture, {0, 0, 16, 16}));
  frame();
  EXPECT_COLOR(Color4B::WHITE, pixel(44, 56));
  EXPECT_COLOR(Color4B::BLACK, pixel(60, 50));
  scene->addChild(empty);
  EXPECT_EQ(texture, empty->getTexture());
}

TEST_F(SpriteBatchNodeTest, ASpriteFadesAsTheBatchBlendsWhateverItWouldDoItself) {
  Sprite *before = sprite(Color3B::WHITE, 50, 50), *inside = sprite(Color3B::WHITE, 100, 50);
  before->setOpacity(128);
  before->setBlendFunc(BlendFunc::ALPHA_PREMULTIPLIED);
  batch->addChild(before);
  batch->addChild(inside);
  inside->setOpacity(128);
  inside->setBlendFunc(BlendFunc::ALPHA_PREMULTIPLIED);
  frame();
  EXPECT_EQ(128, pixel(50, 50).r);
  EXPECT_EQ(128, pixel(100, 50).r);
}

TEST_F(SpriteBatchNodeTest, ASpriteMovesBetweenBatchParentAndScene) {
  Sprite *parent = sprite(Color3B::RED, 50, 50), *moving = sprite(Color3B::GREEN, 20, 0);
  batch->addChild(parent);
  batch->addChild(moving);
  parent->addChild(moving);
  frame();
  EXPECT_EQ((Indices{0, 1}), indices({parent, moving}));
  EXPECT_COLOR(Color4B::GREEN, pixel(62, 42));
  scene->addChild(moving);
  frame();
  EXPECT_EQ(1, batch->getTextureAtlas()->getTotalQuads());
  EXPECT_COLOR(Color4B::GREEN, pixel(20, 0));
}

TEST_F(SpriteBatchNodeTest, ASpriteThatBecomesAChildFramesAfterItGotItsQuadStillMoves) {
  Sprite* late = sprite(Color3B::RED, 100, 100);
  batch->appendChild(late);
  late->setPosition(200, 100);
  frame();
  batch->addChild(late);
  frame();
  late->setPosition(300, 100);
  frame();
  EXPECT_COLOR(Color4B::RED, pixel(300, 100));
  frame();
  EXPECT_EQ(director->getRenderer()->getSentVertexCount(), 0);
}

TEST_F(SpriteBatchNodeTest, SpritesPutIntoTheAtlasByHandMayEndBeforeItAndAfterIt) {
  Sprite *forgotten = sprite(), *held = sprite(), *strange = sprite();
  batch->appendChild(forgotten);
  batch->insertQuadFromSprite(held, 1);
  batch->addSpriteWithoutQuad(strange, 7, 0);
  strange->setAtlasIndex(-3);
  batch->removeChild(strange);
  kept = {held};
  frame();
  scene->removeChild(batch);
  EXPECT_EQ(nullptr, held->getBatchNode());
  held->setVisible(false);
}

TEST_F(EngineTest, ABatchNodeThatWasNeverInitialisedStaysEmpty) {
  auto batch = RefPtr<SpriteBatchNode>::adopt(new SpriteBatchNode);
  batch->increaseAtlasCapacity();
  batch->appendChild(Sprite::create());
  batch->insertQuadFromSprite(Sprite::create(), 0);
  scene->addChild(batch);
  frame();
  EXPECT_TRUE(batch->getDescendants().empty());
}
