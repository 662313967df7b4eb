// Light from a point into a cone, full within the inner angle and fading to the outer one. Angles are in radians.
#pragma once
#include "engine/scene/core/BaseLight.h"

namespace engine {

class SpotLight : public BaseLight {
 public:
  static SpotLight* create(const Vec3& direction, const Vec3& position, const Color3B& color, float innerAngle,
                           float outerAngle, float range);
  LightType getLightType() const override { return LightType::SPOT; }

  void setDirection(const Vec3& direction) { setRotationFromDirection(direction); }
  Vec3 getDirection() const { return directionOf(getNodeToParentTransform()); }
  Vec3 getDirectionInWorld() const { return directionOf(getNodeToWorldTransform()); }

  float getRange() const { return range; }
  void setRange(float value) { range = value; }
  float getInnerAngle() const { return innerAngle; }
  float getCosInnerAngle() const { return cosInnerAngle; }
  void setInnerAngle(float angle) {
    innerAngle = angle;
    cosInnerAngle = std::cos(angle);
  }
  float getOuterAngle() const { return outerAngle; }
  float getCosOuterAngle() const { return cosOuterAngle; }
  void setOuterAngle(float angle) {
    outerAngle = angle;
    cosOuterAngle = std::cos(angle);
  }

 private:
  float range = 0;
  float innerAngle = 0, cosInnerAngle = 1;
  float outerAngle = 0, cosOuterAngle = 1;
};

}  // namespace engine
