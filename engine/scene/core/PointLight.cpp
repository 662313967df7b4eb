#include "engine/scene/core/PointLight.h"

#include "engine/foundation/base/make.h"

namespace engine {

PointLight* PointLight::create(const Vec3& position, const Color3B& color, float range) {
  auto* light = autoreleased(new PointLight);
  light->setPosition3D(position);
  light->setColor(color);
  light->range = range;
  return light;
}

}  // namespace engine
