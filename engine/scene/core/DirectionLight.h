// Light from one direction, everywhere the same: the sun.
#pragma once
#include "engine/scene/core/BaseLight.h"

namespace engine {

class DirectionLight : public BaseLight {
 public:
  static DirectionLight* create(const Vec3& direction, const Color3B& color);
  LightType getLightType() const override { return LightType::DIRECTIONAL; }

  void setDirection(const Vec3& direction) { setRotationFromDirection(direction); }
  Vec3 getDirection() const { return directionOf(getNodeToParentTransform()); }
  Vec3 getDirectionInWorld() const { return directionOf(getNodeToWorldTransform()); }
};

}  // namespace engine
