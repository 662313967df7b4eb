#include "engine/scene/core/DirectionLight.h"

#include "engine/foundation/base/make.h"

namespace engine {

DirectionLight* DirectionLight::create(const Vec3& direction, const Color3B& color) {
  auto* light = autoreleased(new DirectionLight);
  light->setDirection(direction);
  light->setColor(color);
  return light;
}

}  // namespace engine
