/*
 * Checks that the cached GL calls and the real GL state agree. The tests change state through the
 * GL namespace, in places also behind its back, and then ask GL itself what is set. The risky
 * cases are those where a cache could skip a call it still needs: a texture name that was deleted
 * and used again, or state that foreign code changed.
 */
#include "engine/renderer/gl/GLStateCache.h"

#include "engine/director/Director.h"
#include "engine/renderer/gl/gl.h"
#include "engine/scene/core/Scene.h"
#include "engine/scene/layer/LayerColor.h"
#include "tests/support/EngineTest.h"

using namespace engine;

namespace {

// The start value -1 shows up in a comparison if GL does not answer the query.
int get(unsigned what) {
  int value = -1;
  glGetIntegerv(what, &value);
  return value;
}

bool isEnabled(unsigned attribute) {
  int enabled = 0;
  glGetVertexAttribiv(attribute, GL_VERTEX_ATTRIB_ARRAY_ENABLED, &enabled);
  return enabled;
}

TEST_F(EngineTest, OneAndZeroSwitchBlendingOffAndOtherFactorsSwitchItOn) {
  // One times the source plus zero times the target is just the source, so blending can be off.
  GL::blendFunc(GL_ONE, GL_ZERO);
  EXPECT_FALSE(glIsEnabled(GL_BLEND));
  GL::blendFunc(GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA);
  EXPECT_TRUE(glIsEnabled(GL_BLEND));
  EXPECT_EQ(get(GL_BLEND_SRC_RGB), GL_SRC_ALPHA);
}

TEST_F(EngineTest, ATextureThatWasDeletedIsBoundAnewWhenItsNameReturns) {
  unsigned name;
  glGenTextures(1, &name);
  GL::bindTexture2DN(3, name);
  GL::bindTexture2D(name);
  GL::deleteTexture(name);
  EXPECT_EQ(get(GL_TEXTURE_BINDING_2D), 0);
  // A cache that still remembered the name for unit 3 would skip this, and likewise the next line
  // for unit 0.
  GL::bindTexture2DN(3, name);
  GL::bindTexture2D(name);
  EXPECT_EQ(get(GL_TEXTURE_BINDING_2D), int(name));
  EXPECT_EQ(get(GL_ACTIVE_TEXTURE), GL_TEXTURE0);
  GL::bindTexture2DN(16, name);  // there is no such unit: nothing happens
  EXPECT_EQ(get(GL_ACTIVE_TEXTURE), GL_TEXTURE0);
  GL::deleteTexture(name);
}

TEST_F(EngineTest, AttributesAreEnabledAsTheFlagsSay) {
  GL::enableVertexAttribs(7);
  EXPECT_TRUE(isEnabled(0) && isEnabled(1) && isEnabled(2));
  // Bit n stands for attribute n: 7 meant 0, 1 and 2, while this means 1 and 15, so 0 and 2 must
  // be switched off.
  GL::enableVertexAttribs(1u << 15 | 2);
  EXPECT_TRUE(isEnabled(1) && isEnabled(15));
  EXPECT_FALSE(isEnabled(0) || isEnabled(2));
}

TEST_F(EngineTest, TheFirstDepthTestOfAGameFindsAClearedPicture) {
  struct Deep : Node {
    void draw(Renderer*, const Mat4&, unsigned) override { Director::getInstance()->setDepthTest(true); }
    using Node::draw;
  };
  glClearDepthf(0);  // left by an earlier game: nothing would pass
  glClear(GL_DEPTH_BUFFER_BIT);
  glClearDepthf(1);
  scene->addChild(LayerColor::create({255, 0, 0, 255}));
  frame();
  scene->addChild(RefPtr<Node>::adopt(new Deep));
  frame();
  EXPECT_COLOR(Color4B::RED, pixel(240, 160));
}

TEST_F(EngineTest, InvalidatingPutsGLBackWhateverForeignCodeDid) {
  unsigned array = GL::createVAO();
  ASSERT_TRUE(array);
  GL::enableVertexAttribs(1);
  GL::bindVAO(array);
  GL::useProgram(0);
  glEnableVertexAttribArray(4);
  GL::invalidateStateCache();
  EXPECT_EQ(get(GL_VERTEX_ARRAY_BINDING_OES), 0);
  EXPECT_FALSE(isEnabled(0) || isEnabled(4));
  // Goes past the cache once more: blendFunc must still switch blending off and not trust a
  // remembered state.
  glEnable(GL_BLEND);
  GL::blendFunc(GL_ONE, GL_ZERO);
  EXPECT_FALSE(glIsEnabled(GL_BLEND));
  GL::deleteVAO(array);
}

}  // namespace
