#include "engine/scene/core/SpotLight.h"

namespace engine {

SpotLight* SpotLight::create(const Vec3& direction, const Vec3& position, const Color3B& color, float innerAngle,
                             float outerAngle, float range) {
  auto* light = new SpotLight;
  light->setDirection(direction);
  light->setPosition3D(position);
  light->setColor(color);
  light->setInnerAngle(innerAngle);
  light->setOuterAngle(outerAngle);
  light->range = range;
  light->autorelease();
  return light;
}

}  // namespace engine
