// White particles with soft edges over grey, in a system and in a batch of them.
#include <GLES2/gl2.h>

#include "engine/content2d/particles/ParticleBatchNode.h"
#include "engine/content2d/particles/ParticleSystemQuad.h"
#include "engine/renderer/image/Image.h"
#include "engine/renderer/texture/Texture2D.h"
#include "engine/scene/core/Scene.h"
#include "engine/scene/layer/LayerColor.h"
#include "tests/support/EngineTest.h"

using namespace engine;

class ParticleBlendingTest : public EngineTest {
 protected:
  ParticleBlendingTest() {
    const std::vector<Color4B> pixels(8 * 8, Color4B(128, 128, 128, 128));  // white, multiplied by its alpha
    auto image = RefPtr<Image>::adopt(new Image);
    image->initWithRawData(&pixels[0].r, 8 * 8 * 4, 8, 8, 8, true);
    texture->initWithImage(image);
    scene->addChild(LayerColor::create({100, 100, 100, 255}));
  }
  ~ParticleBlendingTest() override { texture = nullptr; }

  ParticleSystemQuad* smoke(const BlendFunc& blend, float x) {  // one particle, which covers a quarter
    auto* made = ParticleSystemQuad::createWithTotalParticles(1);
    made->setSettings({.life = {1000, 0}, .startSize = {40, 0}, .endSize = {-1, 0}});
    made->setStartColor({1, 1, 1, 0.5f});
    made->setEndColor({1, 1, 1, 0.5f});
    made->setTexture(texture);
    made->setBlendFunc(blend);
    made->setPosition(x, 100);
    made->addParticle();
    return made;
  }
  void expectGrey(int expected, float x, const char* what) {
    EXPECT_COLOR(Color4B(std::uint8_t(expected), std::uint8_t(expected), std::uint8_t(expected), 255), pixel(x, 100))
        << what;
  }

  RefPtr<Texture2D> texture = RefPtr<Texture2D>::adopt(new Texture2D);
  static constexpr int covered = 139, lit = 132;
};

TEST_F(ParticleBlendingTest, WhiteSmokeDarkensNothing) {
  ParticleSystemQuad* system = smoke(BlendFunc::ALPHA_NON_PREMULTIPLIED, 100);
  scene->addChild(system);
  frame();
  system->pause();  // a change shows without an update
  struct Case {
    const char* name;
    BlendFunc blend;
    int grey;
  };
  for (const Case& c :
       {Case{"as editors write it", BlendFunc::ALPHA_NON_PREMULTIPLIED, covered},
        Case{"additive", BlendFunc::ADDITIVE, lit}, Case{"as sprites have it", BlendFunc::ALPHA_PREMULTIPLIED, covered},
        Case{"other", {GL_ONE, GL_ONE}, 228}}) {
    system->setBlendFunc(c.blend);
    frame();
    expectGrey(c.grey, 100, c.name);
    EXPECT_EQ(c.blend, system->getBlendFunc()) << c.name;
  }
}

TEST_F(ParticleBlendingTest, ABatchBlendsAllItsSystemsAlike) {
  const BlendFunc &editors = BlendFunc::ALPHA_NON_PREMULTIPLIED, &sprites = BlendFunc::ALPHA_PREMULTIPLIED;
  for (const BlendFunc& first : {editors, sprites}) {
    auto* batch = ParticleBatchNode::createWithTexture(texture);
    scene->addChild(batch);
    ParticleSystemQuad *one = smoke(first, 100), *other = smoke(first == editors ? sprites : editors, 200);
    batch->addChild(one);
    batch->addChild(other);
    frame();
    expectGrey(covered, 100, "the first");
    expectGrey(covered, 200, "the second");

    batch->setBlendFunc(BlendFunc::ADDITIVE);
    frame();
    expectGrey(lit, first == editors ? 100 : 200, "in a batch that glows");
    RefPtr<Node> kept = other;
    other->removeFromParent();
    scene->addChild(other);
    frame();
    expectGrey(covered, 200, "out of the batch");
    other->removeFromParent();
    batch->removeFromParent();
  }
}
