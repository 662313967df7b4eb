// The half of Director that prepares GL for drawing: sizes, matrices, projection.
#include "engine/director/Director.h"
#include "engine/director/Statistics.h"
#include "engine/events/EventCustom.h"
#include "engine/events/EventDispatcher.h"
#include "engine/foundation/base/log.h"
#include "engine/foundation/math/Vec3.h"
#include "engine/platform/GLView.h"
#include "engine/renderer/gl/GLStateCache.h"
#include "engine/renderer/gl/gl.h"

namespace engine {

// ---- Sizes ----

void Director::setWinSize(const Size& size) { winSize = size; }

Size Director::getVisibleSize() const { return openGLView ? openGLView->getVisibleSize() : Size(); }
Vec2 Director::getVisibleOrigin() const { return openGLView ? openGLView->getVisibleOrigin() : Vec2(); }

void Director::setContentScaleFactor(float factor) {
  if (factor > 0)
    contentScaleFactor = factor;
  else
    log("Director:setContentScaleFactor: expected a factor above 0, got %g", factor);
}

Vec2 Director::convertToGL(const Vec2& point) const {
  if (!openGLView) return point;
  const Size& size = openGLView->getDesignResolutionSize();
  Mat4 transform = getProjectionModelViewMatrix();
  float depth = transform.m[14] / transform.m[15];  // of the plane z = 0
  Vec4 clip(2 * point.x / size.width - 1, 1 - 2 * point.y / size.height, depth, 1);
  transform.getInversed().transformVector(&clip);
  return {clip.x / clip.w, clip.y / clip.w};
}

Vec2 Director::convertToUI(const Vec2& point) const {
  if (!openGLView) return point;
  const Size& size = openGLView->getDesignResolutionSize();
  Vec4 clip(point.x, point.y, 0, 1);
  getProjectionModelViewMatrix().transformVector(&clip);
  return {size.width * (clip.x / clip.w * 0.5f + 0.5f), size.height * (0.5f - clip.y / clip.w * 0.5f)};
}

// ---- GL defaults ----

void Director::setGLDefaultValues() {
  setAlphaBlending(true);
  setDepthTest(false);
  setProjection(projection);
  GL::clearColor({0, 0, 0, 1});
}

void Director::setAlphaBlending(bool on) { GL::blendFunc(GL_ONE, on ? GL_ONE_MINUS_SRC_ALPHA : GL_ZERO); }

void Director::setDepthTest(bool on) {
  if (on) {
    glClearDepthf(1);
    glDepthFunc(GL_LEQUAL);
  }
  GL::setEnabled(GL_DEPTH_TEST, on);
}

void Director::setViewport() {
  if (openGLView) openGLView->setViewPortInPoints(0, 0, winSize.width, winSize.height);
}

// From here the plane of the scene fills the view, but for a quarter of a point at the edges.
float Director::getZEye() const { return winSize.height / 1.1566f; }

void Director::setProjection(Projection value) {
  setViewport();
  const auto [width, height] = winSize;
  Mat4 change;
  if (value == Projection::_3D) {
    float eye = getZEye();
    loadIdentityMatrix(MatrixStackType::PROJECTION);
    if (height > 0) {
      Mat4::createPerspective(60, width / height, 10, eye + height / 2, &change);
      multiplyMatrix(MatrixStackType::PROJECTION, change);
      Mat4::createLookAt({width / 2, height / 2, eye}, {width / 2, height / 2, 0}, {0, 1, 0}, &change);
      multiplyMatrix(MatrixStackType::PROJECTION, change);
    }
    loadIdentityMatrix(MatrixStackType::MODELVIEW);
  } else if (value == Projection::_2D) {
    Mat4::createOrthographicOffCenter(0, width, 0, height, -1024, 1024, &change);
    loadMatrix(MatrixStackType::PROJECTION, change);
    loadIdentityMatrix(MatrixStackType::MODELVIEW);
  } else if (value != Projection::CUSTOM) {
    return log("Director:setProjection: there is no projection %d", int(value));
  }
  projection = value;
  eventDispatcher->dispatchEvent(projectionChangedEvent);
}

// ---- Matrix stacks ----

// Null for a number that a script made up.
Director::MatrixStack* Director::stackOf(MatrixStackType type) {
  switch (type) {
    case MatrixStackType::MODELVIEW:
      return &modelViewStack;
    case MatrixStackType::PROJECTION:
      return &projectionStack;
    case MatrixStackType::TEXTURE:
      return &textureStack;
  }
  return nullptr;
}

void Director::pushMatrix(MatrixStackType type) {
  if (auto* stack = stackOf(type)) stack->push_back(Mat4(stack->back()));
}

void Director::popMatrix(MatrixStackType type) {
  auto* stack = stackOf(type);
  if (!stack) return;
  if (stack->size() > 1)
    stack->pop_back();
  else
    log("Director:popMatrix: more matrices popped than pushed");
}

void Director::loadIdentityMatrix(MatrixStackType type) { loadMatrix(type, Mat4::IDENTITY); }

void Director::loadMatrix(MatrixStackType type, const Mat4& matrix) {
  if (auto* stack = stackOf(type)) stack->back() = matrix;
}

void Director::multiplyMatrix(MatrixStackType type, const Mat4& matrix) {
  if (auto* stack = stackOf(type)) stack->back().multiply(matrix);
}

const Mat4& Director::getMatrix(MatrixStackType type) const {
  auto* stack = const_cast<Director*>(this)->stackOf(type);
  return stack ? stack->back() : modelViewStack.back();
}

Mat4 Director::getProjectionModelViewMatrix() const { return projectionStack.back() * modelViewStack.back(); }

void Director::resetMatrixStack() {
  for (MatrixStack* stack : {&modelViewStack, &projectionStack, &textureStack}) stack->assign(1, Mat4::IDENTITY);
}

}  // namespace engine
