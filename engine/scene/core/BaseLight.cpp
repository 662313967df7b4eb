#include "engine/scene/core/BaseLight.h"

#include <algorithm>

#include "engine/scene/core/Scene.h"

namespace engine {

constexpr float DEGREES = 57.29578f;  // in a radian

void BaseLight::onEnter() {
  if (Scene* scene = getScene(); scene && std::ranges::find(scene->lights, this) == scene->lights.end())
    scene->lights.push_back(this);
  Node::onEnter();
}

void BaseLight::onExit() {
  if (Scene* scene = getScene()) std::erase(scene->lights, this);
  Node::onExit();
}

void BaseLight::setRotationFromDirection(const Vec3& direction) {
  float yaw = std::atan2(-direction.x, -direction.z);
  float pitch = std::atan2(-direction.y, std::hypot(direction.x, direction.z));
  setRotation3D({-pitch * DEGREES, yaw * DEGREES, 0});
}

Vec3 BaseLight::directionOf(const Mat4& transform) { return {-transform.m[8], -transform.m[9], -transform.m[10]}; }

}  // namespace engine
