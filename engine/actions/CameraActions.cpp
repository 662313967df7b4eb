#include "engine/actions/CameraActions.h"

#include <cmath>

#include "engine/actions/CompositeActions.h"
#include "engine/foundation/math/Mat4.h"
#include "engine/foundation/math/angles.h"
#include "engine/scene/core/Node.h"

namespace engine {

// ---- ActionCamera ----

void ActionCamera::setEye(const Vec3& value) {
  eye = value;
  updateTransform();
}

void ActionCamera::setCenter(const Vec3& value) {
  center = value;
  updateTransform();
}

void ActionCamera::setUp(const Vec3& value) {
  up = value;
  updateTransform();
}

void ActionCamera::updateTransform() {
  if (!target) return;
  Mat4 view;
  Mat4::createLookAt(eye, center, up, &view);
  Vec2 anchor = target->getAnchorPointInPoints();
  if (!anchor.equals(Vec2())) {
    Mat4 around;
    around.translate(anchor.x, anchor.y, 0);
    around.multiply(view);
    around.translate(-anchor.x, -anchor.y, 0);
    view = around;
  }
  target->setAdditionalTransform(&view);
}

FiniteTimeAction* ActionCamera::reverse() const { return ReverseTime::create(this); }

// ---- OrbitCamera ----

OrbitCamera* OrbitCamera::create(float duration, float radius, float deltaRadius, float angleZ, float deltaAngleZ,
                                 float angleX, float deltaAngleX) {
  return with(duration, radius, deltaRadius, angleZ, deltaAngleZ, angleX, deltaAngleX);
}

void OrbitCamera::sphericalRadius(float* radius, float* zenith, float* azimuth) const {
  Vec3 way = eye - center;
  float distance = way.length(), aside = std::sqrt(way.x * way.x + way.y * way.y);
  if (aside == 0) aside = FLT_EPSILON;
  if (distance == 0) distance = FLT_EPSILON;
  *zenith = std::acos(way.z / distance);
  *azimuth = std::asin(way.y / aside);
  if (way.x < 0) *azimuth = pi - *azimuth;
  *radius = distance / FLT_EPSILON;
}

void OrbitCamera::startWithTarget(Node* node) {
  ActionCamera::startWithTarget(node);
  float eyeRadius, zenith, azimuth;
  sphericalRadius(&eyeRadius, &zenith, &azimuth);
  if (std::isnan(radius)) radius = eyeRadius;
  if (std::isnan(angleZ)) angleZ = zenith * degreesPerRadian;
  if (std::isnan(angleX)) angleX = azimuth * degreesPerRadian;
}

void OrbitCamera::update(float time) {
  float distance = (radius + deltaRadius * time) * FLT_EPSILON;
  float zenith = angleZ * radiansPerDegree + deltaAngleZ * radiansPerDegree * time;
  float azimuth = angleX * radiansPerDegree + deltaAngleX * radiansPerDegree * time;
  eye = center +
        Vec3(std::sin(zenith) * std::cos(azimuth), std::sin(zenith) * std::sin(azimuth), std::cos(zenith)) * distance;
  updateTransform();
}

}  // namespace engine
