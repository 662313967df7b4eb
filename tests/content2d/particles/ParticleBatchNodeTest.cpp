#include "engine/content2d/particles/ParticleBatchNode.h"

#include "engine/content2d/particles/ParticleSystemQuad.h"
#include "engine/director/Director.h"
#include "engine/renderer/queue/Renderer.h"
#include "engine/renderer/texture/Texture2D.h"
#include "engine/renderer/texture/TextureAtlas.h"
#include "engine/scene/core/Scene.h"
#include "tests/support/EngineTest.h"

using namespace engine;

class ParticleBatchNodeTest : public EngineTest {
 protected:
  ParticleBatchNodeTest() {
    std::vector<Color4B> white(8 * 8, Color4B::WHITE);
    texture = RefPtr<Texture2D>::adopt(new Texture2D);
    texture->initWithData(white.data(), 8 * 8 * 4, PixelFormat::RGBA8888, 8, 8);
    batch = ParticleBatchNode::createWithTexture(texture, 10);
    scene->addChild(batch);
  }
  ~ParticleBatchNodeTest() override {
    kept.clear();
    texture = nullptr;
  }

  // Shows one square at its position, of the number of particles that it could have.
  ParticleSystemQuad* system(const Color4F& color, float x, int total) {
    auto* made = ParticleSystemQuad::createWithTotalParticles(total);
    made->setTexture(texture);
    made->setPosition(x, 100);
    made->setLife(1000);
    made->setStartSize(20);
    made->setEndSize(-1);
    made->setStartColor(color);
    made->setEndColor(color);
    made->addParticle();
    kept.push_back(made);
    return made;
  }
  void expectColors(const Color4B& at100, const Color4B& at200, const Color4B& at300, const char* when) {
    EXPECT_COLOR(at100, pixel(100, 100)) << when;
    EXPECT_COLOR(at200, pixel(200, 100)) << when;
    EXPECT_COLOR(at300, pixel(300, 100)) << when;
  }

  RefPtr<Texture2D> texture;
  std::vector<RefPtr<Node>> kept;
  ParticleBatchNode* batch;
};

TEST_F(ParticleBatchNodeTest, ChildrenKeepTheirBlocksWhileOthersComeGoAndChange) {
  ParticleSystemQuad *red = system(Color4F::RED, 100, 100), *green = system(Color4F::GREEN, 200, 50),
                     *blue = system(Color4F::BLUE, 300, 5);
  batch->addChild(red, 5);
  batch->addChild(green, 1);
  batch->addChild(blue, 9);
  EXPECT_EQ(50, red->getAtlasIndex()) << "behind the one of lower order";
  EXPECT_EQ(155, batch->getTextureAtlas()->getTotalQuads());
  frame();
  EXPECT_EQ(1, director->getRenderer()->getBatchCount());
  expectColors(Color4B::RED, Color4B::GREEN, Color4B::BLUE, "all");

  red->setLocalZOrder(20);
  EXPECT_EQ(55, red->getAtlasIndex());
  frame();
  expectColors(Color4B::RED, Color4B::GREEN, Color4B::BLUE, "reordered");

  green->setTotalParticles(400);  // begins anew
  green->addParticle();
  EXPECT_EQ(505, batch->getTextureAtlas()->getTotalQuads());
  frame();
  frame();
  expectColors(Color4B::RED, Color4B::GREEN, Color4B::BLUE, "resized");

  batch->removeChild(green);
  frame();
  expectColors(Color4B::RED, Color4B::BLACK, Color4B::BLUE, "removed");
  EXPECT_EQ(105, batch->getTextureAtlas()->getTotalQuads());
  scene->addChild(green);
  frame();
  expectColors(Color4B::RED, Color4B::GREEN, Color4B::BLUE, "drawing itself again");
  batch->removeFromParent();
  scene->addChild(red);
  frame();
  expectColors(Color4B::RED, Color4B::GREEN, Color4B::BLACK, "taken over by another parent");
}

TEST_F(ParticleBatchNodeTest, DeadParticlesVanish) {
  ParticleSystemQuad* red = system(Color4F::RED, 100, 3);
  batch->addChild(red);
  red->setLife(0.05f);
  red->setSourcePosition({100, 0});
  red->addParticle();
  frame();
  expectColors(Color4B::RED, Color4B::RED, Color4B::BLACK, "both");
  frame(0.1);
  expectColors(Color4B::RED, Color4B::BLACK, Color4B::BLACK, "one died");
  red->setSourcePosition({200, 0});
  red->setLife(10);
  red->addParticle();
  red->addParticle();
  frame();
  expectColors(Color4B::RED, Color4B::BLACK, Color4B::RED, "its place is free for others");
}

TEST_F(ParticleBatchNodeTest, MisuseLeavesThePictureWhole) {
  ParticleSystemQuad *red = system(Color4F::RED, 100, 5), *green = system(Color4F::GREEN, 200, 5);
  batch->addChild(red);
  batch->addChild(green);
  auto* foreign = Node::create();
  batch->addChild(foreign);
  EXPECT_EQ(2, batch->getChildrenCount());
  for (int wrong : {-1, 10, 100000}) {
    batch->disableParticle(wrong);
    batch->removeChildAtIndex(wrong, true);
    red->setAtlasIndex(wrong);
  }
  red->setBatchNode(nullptr);
  batch->insertChild(red, 3);
  batch->setTexture(nullptr);
  batch->setTextureAtlas(nullptr);
  ParticleSystemQuad* outside = system(Color4F::BLUE, 300, 5);
  outside->setBatchNode(batch);
  outside->setAtlasIndex(9);
  scene->addChild(outside);
  frame();
  expectColors(Color4B::RED, Color4B::GREEN, Color4B::BLUE, "after wrong calls");
  EXPECT_EQ(10, batch->getTextureAtlas()->getTotalQuads());
  batch->removeAllChildren();
  frame();
  expectColors(Color4B::BLACK, Color4B::BLACK, Color4B::BLUE, "emptied");
}

TEST_F(ParticleBatchNodeTest, ManyFullSystemsAreOneDrawCall) {
  for (int i = 0; i < 20; ++i) {
    ParticleSystemQuad* full = system(i % 2 ? Color4F::RED : Color4F::GREEN, float(10 + 20 * i), 500);
    while (full->addParticle()) continue;
    batch->addChild(full);
  }
  frame();
  EXPECT_EQ(1, director->getRenderer()->getBatchCount());
  EXPECT_COLOR(Color4B::GREEN, pixel(10, 100));
  EXPECT_COLOR(Color4B::RED, pixel(390, 100));
}
