// Light from a point to all sides, up to its range: a lamp.
#pragma once
#include "engine/scene/core/BaseLight.h"

namespace engine {

class PointLight : public BaseLight {
 public:
  static PointLight* create(const Vec3& position, const Color3B& color, float range);
  LightType getLightType() const override { return LightType::POINT; }

  float getRange() const { return range; }
  void setRange(float value) { range = value; }

 private:
  float range = 0;
};

}  // namespace engine
