#include "engine/scene/offscreen/StencilClip.h"

#include <utility>
#include <vector>

#include "engine/director/Director.h"
#include "engine/renderer/gl/GLProgram.h"
#include "engine/renderer/gl/GLProgramCache.h"
#include "engine/renderer/gl/GLStateCache.h"
#include "engine/renderer/gl/drawVertices.h"
#include "engine/renderer/queue/Renderer.h"
#include "engine/scene/core/Camera.h"
#include "engine/scene/core/ProtectedNode.h"
#include "engine/scene/draw/DrawNode.h"

namespace engine {

namespace {

constexpr int mostLayers = 8;  // the bits of the stencil buffer

StencilClip::State current;
std::vector<StencilClip::State> outer;  // those that open passes have replaced

[[maybe_unused]] const bool registered = [] {
  // A pass stays open when a game in C++ throws an exception in it.
  Director::whenEnded([] {
    current = {};
    outer.clear();
  });
  return true;
}();

// The programs that test the alpha of a texture: for vertices that are in place already, as those of sprites, and for
// those of batches, which the program has to place.
const std::string alphaTests[] = {"ShaderPositionTextureColorAlphaTest_NoMV", "ShaderPositionTextureColorAlphaTest"};
const std::string placing = "ShaderPositionTextureColor";

void testAlphaOf(Node* node) {
  GLProgramCache* programs = GLProgramCache::getInstance();
  const GLProgram* own = node->getGLProgram();
  bool places = own && (own == programs->getGLProgram(placing) || own == programs->getGLProgram(alphaTests[1]));
  GLProgram* program = programs->getGLProgram(alphaTests[places]);
  // Drawn shapes have no texture whose alpha could be tested.
  if (program && !dynamic_cast<DrawNode*>(node)) node->setGLProgram(program);
  for (Node* child : node->getChildren()) testAlphaOf(child);
  if (auto* widget = dynamic_cast<ProtectedNode*>(node))
    for (Node* part : widget->getProtectedChildren()) testAlphaOf(part);
}

void setAlphaThreshold(float threshold) {
  static int locations[2];
  static unsigned linkCounts[2] = {};  // of the programs, when their locations were asked for
  for (int i = 0; i < 2; ++i) {
    GLProgram* program = GLProgramCache::getInstance()->getGLProgram(alphaTests[i]);
    if (!program) continue;
    if (linkCounts[i] != program->getLinkCount()) locations[i] = program->getUniformLocation("CC_alpha_value");
    linkCounts[i] = program->getLinkCount();
    program->setUniformLocationWith1f(locations[i], threshold);
  }
}

// No pixel passes the test, which is what writes the stencil.
void fillStencil() {
  Director* director = Director::getInstance();
  const Vec2 corners[] = {{-1, -1}, {1, -1}, {1, 1}, {-1, 1}};
  director->pushMatrix(Director::MatrixStackType::PROJECTION);
  director->loadIdentityMatrix(Director::MatrixStackType::PROJECTION);
  static const std::string program = "ShaderPosition_uColor";
  drawVertices({.program = GLProgramCache::getInstance()->getGLProgram(program),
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
  if (state.enabled != current.enabled) GL::setEnabled(GL_STENCIL_TEST, state.enabled);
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
  if (alphaThreshold < 1) testAlphaOf(stencil);
  Camera::visitUnmasked(stencil, renderer, transform, flags);
  renderer->popGroup();

  afterStencil.init(GroupCommand::FIRST);
  afterStencil.func = showContent;
  renderer->addCommand(&afterStencil);
}

void StencilClip::end(Renderer* renderer) { renderer->popGroup(); }

}  // namespace engine
