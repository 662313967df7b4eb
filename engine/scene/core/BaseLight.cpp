#include "engine/scene/core/BaseLight.h"

#include "engine/foundation/math/angles.h"
#include "engine/scene/core/Scene.h"

namespace engine {

BaseLight::~BaseLight() { setScene(nullptr); }

void BaseLight::setScene(Scene* value) {
  if (scene == value) return;
  if (scene) std::erase(scene->lights, this);
  scene = value;
  if (scene) scene->lights.push_back(this);
}

void BaseLight::onEnter() {
  setScene(getScene());
  Node::onEnter();
}

void BaseLight::onExit() {
  setScene(nullptr);
  Node::onExit();
}

void BaseLight::setRotationFromDirection(const Vec3& direction) {
  float yaw = std::atan2(-direction.x, -direction.z);
  float pitch = std::atan2(-direction.y, std::hypot(direction.x, direction.z));
  setRotation3D({-pitch * degreesPerRadian, yaw * degreesPerRadian, 0});
}

Vec3 BaseLight::directionOf(const Mat4& transform) { return {-transform.m[8], -transform.m[9], -transform.m[10]}; }

}  // namespace engine
