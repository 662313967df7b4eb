#include "engine/scene/core/DirectionLight.h"

namespace engine {

DirectionLight* DirectionLight::create(const Vec3& direction, const Color3B& color) {
  auto* light = new DirectionLight;
  light->setDirection(direction);
  light->setColor(color);
  light->autorelease();
  return light;
}

}  // namespace engine
