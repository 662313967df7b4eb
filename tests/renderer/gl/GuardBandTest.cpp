#include "engine/renderer/gl/GuardBand.h"

#include "engine/platform/GLView.h"
#include "engine/renderer/gl/GLProgram.h"
#include "engine/renderer/gl/GLProgramCache.h"
#include "engine/scene/core/Scene.h"
#include "engine/scene/layer/LayerColor.h"
#include "engine/scene/offscreen/ClippingRectangleNode.h"
#include "tests/support/EngineTest.h"

using namespace engine;

namespace {

class GuardBandTest : public EngineTest {
 protected:
  GuardBandTest() {
    view->setDesignResolutionSize(320, 320, ResolutionPolicy::SHOW_ALL);  // bars of 80 to the left and to the right
    layer->setPosition(-100, -100);
  }
  std::string row() {  // of places 40 points apart, from bar to bar: those that show red
    frame();
    std::string seen;
    for (float x = -60; x < 400; x += 40) seen += pixel(x, 160).r > 200 ? 'x' : '.';
    return seen;
  }
  LayerColor* layer = LayerColor::create(Color4B::RED, 520, 520);
};

TEST_F(GuardBandTest, WhatCrossesTheEdgeStaysOutOfTheBarsAndInsideItsClip) {
  auto* clip = ClippingRectangleNode::create({-100, 0, 260, 320});
  scene->addChild(clip);
  clip->addChild(layer);
  EXPECT_EQ(row(), "..xxxx......");
  auto* second = LayerColor::create(Color4B::RED);
  second->setBlendFunc(BlendFunc::DISABLE);  // a draw call of its own: the clip outlasts the one before
  clip->addChild(second);
  EXPECT_EQ(row(), "..xxxx......");
  clip->setClippingEnabled(false);
  EXPECT_EQ(row(), "..xxxxxxxx..");
}

TEST_F(GuardBandTest, AProgramThatIgnoresTheProjectionDrawsWhereItSays) {
  const char* vertex = "attribute vec4 a_position; void main() { gl_Position = vec4(sign(a_position.xy) / 2., 0, 1); }";
  const char* fragment = "void main() { gl_FragColor = vec4(1, 0, 0, 1); }";
  scene->addChild(layer);
  GLProgram* builtin = layer->getGLProgram();
  layer->setGLProgram(GLProgram::createWithByteArrays(vertex, fragment));
  EXPECT_EQ(row(), "....xxxx....");

  layer->setGLProgram(builtin);  // which a game may build anew
  ASSERT_TRUE(builtin->initWithByteArrays(vertex, fragment) && builtin->link());
  builtin->updateUniforms();
  EXPECT_EQ(row(), "....xxxx....");
}

}  // namespace
