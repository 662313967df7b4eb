#include "engine/scene/core/Viewpoint.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/director/Director.h"
#include "engine/scene/core/Camera.h"

namespace engine {

namespace {

std::optional<Viewpoint> inUse;

// Makes a matrix that leads from plane to plane: depth becomes nothing but `scale` times itself.
void flatten(Mat4& matrix, float scale) {
  for (int depth : {2, 6, 14, 8, 9, 11}) matrix.m[depth] = 0;  // what it takes from the others, and gives to them
  matrix.m[10] = scale;
}

}  // namespace

const Viewpoint& Viewpoint::current() { return inUse ? *inUse : ofWindow(); }

std::optional<Viewpoint> Viewpoint::replace(const std::optional<Viewpoint>& next) { return std::exchange(inUse, next); }

const Viewpoint& Viewpoint::ofWindow() {
  static Director::Projection projection = Director::Projection::CUSTOM;
  static Size size;
  static Viewpoint result;
  const Director* director = Director::getInstance();
  if (director->getProjection() == Director::Projection::CUSTOM) {
    projection = Director::Projection::CUSTOM;
    result.worldToWindow = result.planeToTarget = director->getMatrix(Director::MatrixStackType::PROJECTION);
  } else if (projection != director->getProjection() || size != director->getWinSize()) {
    projection = director->getProjection();
    size = director->getWinSize();
    const Camera* camera = Camera::create();
    const Mat4& shown = camera->getViewProjectionMatrix();
    result = {camera->getNodeToParentTransform(), camera->getViewMatrix(), shown, shown};
  }
  return result;
}

void Viewpoint::move(const Mat4& by) {
  const Mat4 back = by.getInversed();
  eyeToWorld = by * eyeToWorld;
  worldToEye.multiply(back);
  worldToWindow.multiply(back);
}

float Viewpoint::depthOf(const Mat4& transform) const {
  Vec3 inView;
  worldToEye.transformVector(transform.m[12], transform.m[13], transform.m[14], 1, &inView);
  return -inView.z;
}

Mat4 Viewpoint::projectionIntoPicture() const {
  Mat4 windowToPlane = ofWindow().planeToTarget;
  flatten(windowToPlane, 1);
  windowToPlane.inverse();
  Mat4 result = planeToTarget * windowToPlane;
  // The picture is flat, but its models still hide each other. Where it leans towards the eye, no depth may leave the
  // range that GL draws.
  const float* m = result.m;
  const float nearest = std::max(m[15] - std::abs(m[3]) - std::abs(m[7]), m[15] / 16);
  flatten(result, nearest);
  return result * worldToWindow;
}

}  // namespace engine
