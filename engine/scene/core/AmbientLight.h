// Light that reaches everything alike.
#pragma once
#include "engine/scene/core/BaseLight.h"

namespace engine {

class AmbientLight : public BaseLight {
 public:
  static AmbientLight* create(const Color3B& color);
  LightType getLightType() const override { return LightType::AMBIENT; }
};

}  // namespace engine
