#include "engine/scene/core/SpotLight.h"

#include "engine/foundation/base/make.h"

namespace engine {

SpotLight* SpotLight::create(const Vec3& direction, const Vec3& position, const Color3B& color, float innerAngle,
                             float outerAngle, float range) {
  auto* light = autoreleased(new SpotLight);
  light->setDirection(direction);
  light->setPosition3D(position);
  light->setColor(color);
  light->setInnerAngle(innerAngle);
  light->setOuterAngle(outerAngle);
  light->range = range;
  return light;
}

}  // namespace engine
