#include "engine/scene/core/PointLight.h"

namespace engine {

PointLight* PointLight::create(const Vec3& position, const Color3B& color, float range) {
  auto* light = new PointLight;
  light->setPosition3D(position);
  light->setColor(color);
  light->range = range;
  light->autorelease();
  return light;
}

}  // namespace engine
