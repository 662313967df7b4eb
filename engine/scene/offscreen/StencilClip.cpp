#include "engine/scene/offscreen/StencilClip.h"

#include <utility>
#include <vector>

#include "engine/director/Director.h"
#include "engine/renderer/gl/GLProgram.h"
#include "engine/renderer/gl/GLProgramCache.h"
#include "engine/renderer/gl/drawVertices.h"
#include "engine/renderer/queue/Renderer.h"
#include "engine/scene/draw/DrawNode.h"

namespace engine {

namespace {

constexpr int mostLayers = 8;  // the bits of the stencil buffer

StencilClip::State current;
std::vector<StencilClip::State> outer;  // those that open passes have replaced

GLProgram* alphaTest() {
  return GLProgramCache::getInstance()->getGLProgram("ShaderPositionTextureColorAlphaTest_NoMV");
}

// Drawn shapes have no texture whose alpha could be tested.
void testAlphaOf(Node* node, GLProgram* program) {
  if (!dynamic_cast<DrawNode*>(node)) node->setGLProgram(program);
  for (Node* child : node->getChildren()) testAlphaOf(child, program);
}

void setAlphaThreshold(float threshold) {
  GLProgram* program = alphaTest();
  if (!program) return;
  static int location;
  static unsigned linkCount = 0;  // of the program, when its location was asked for
  if (linkCount != program->getLinkCount()) location = program->getUniformLocation("CC_alpha_value");
  linkCount = program->getLinkCount();
  program->setUniformLocationWith1f(location, threshold);
}

// No pixel passes the test, which is what writes the stencil.
void fillStencil() {
  Director* director = Director::getInstance();
  const Vec2 corners[] = {{-1, -1}, {1, -1}, {1, 1}, {-1, 1}};
  director->pushMatrix(Director::MatrixStackType::PROJECTION);
  director->loadIdentityMatrix(Director::MatrixStackType::PROJECTION);
  drawVertices({.program = GLProgramCache::getInstance()->getGLProgram("ShaderPosition_uColor"),
                .modelView = &Mat4::IDENTITY,
                .attributes = {{VERTEX_ATTRIB_POSITION, corners}},
                .mode = GL_TRIANGLE_FAN,
                .ranges = {{0, 4}}});
  director->popMatrix(Director::MatrixStackType::PROJECTION);
}

void openLayer(bool inverted, float alphaThreshold) {
  outer.push_back(current);
  StencilClip::State state = current;
  state.enabled = true;
  state.drawsPixels = false;  // without a stencil buffer every pixel passes
  state.function = GL_NEVER;
  ++state.layers;
  if (state.layers > mostLayers) {
    state.failOperation = GL_KEEP;
    StencilClip::replaceState(state);
    return;
  }
  unsigned bit = 1u << (state.layers - 1);
  state.writeMask = state.valueMask = bit;
  state.reference = int(bit);
  state.failOperation = inverted ? GL_REPLACE : GL_ZERO;
  StencilClip::replaceState(state);
  fillStencil();
  state.failOperation = inverted ? GL_ZERO : GL_REPLACE;
  StencilClip::replaceState(state);
  // A stencil that was tested once keeps the program; then nothing may fail any more.
  setAlphaThreshold(alphaThreshold < 1 ? alphaThreshold : -1);
}

void showContent() {
  StencilClip::State state = outer.back();
  ++state.layers;
  if (state.layers <= mostLayers) {
    unsigned bits = (1u << state.layers) - 1;
    state.enabled = true;
    state.function = GL_EQUAL;
    state.reference = int(bits);
    state.valueMask = bits;
    state.writeMask = 0;
    state.failOperation = GL_KEEP;
  }
  StencilClip::replaceState(state);
}

void closeLayer() {
  StencilClip::replaceState(outer.back());
  outer.pop_back();
}

}  // namespace

StencilClip::State StencilClip::replaceState(const State& state) {
  if (state.enabled != current.enabled) (state.enabled ? glEnable : glDisable)(GL_STENCIL_TEST);
  glStencilMask(state.writeMask);
  glStencilFunc(state.function, state.reference, state.valueMask);
  glStencilOp(state.failOperation, GL_KEEP, GL_KEEP);
  if (state.drawsPixels != current.drawsPixels) {
    GLboolean draws = state.drawsPixels;
    glColorMask(draws, draws, draws, draws);
    glDepthMask(draws);
  }
  return std::exchange(current, state);
}

void StencilClip::begin(Renderer* renderer, float globalOrder, Node* stencil, const Mat4& transform, unsigned flags) {
  group.init(globalOrder);
  renderer->addCommand(&group);
  renderer->pushGroup(group.getQueueId());

  beforeStencil.init(GroupCommand::FIRST);
  beforeStencil.func = [inverted = inverted, threshold = alphaThreshold] { openLayer(inverted, threshold); };
  renderer->addCommand(&beforeStencil);
  // Queued at once: then the pass ends even if its content is broken off.
  afterContent.init(GroupCommand::LAST);
  afterContent.func = closeLayer;
  renderer->addCommand(&afterContent);

  stencilGroup.init(GroupCommand::FIRST);
  renderer->addCommand(&stencilGroup);
  renderer->pushGroup(stencilGroup.getQueueId());
  if (alphaThreshold < 1)
    if (GLProgram* program = alphaTest()) testAlphaOf(stencil, program);
  stencil->visit(renderer, transform, flags);
  renderer->popGroup();

  afterStencil.init(GroupCommand::FIRST);
  afterStencil.func = showContent;
  renderer->addCommand(&afterStencil);
}

void StencilClip::end(Renderer* renderer) { renderer->popGroup(); }

}  // namespace engine
