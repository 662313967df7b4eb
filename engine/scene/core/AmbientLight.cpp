#include "engine/scene/core/AmbientLight.h"

namespace engine {

AmbientLight* AmbientLight::create(const Color3B& color) {
  auto* light = new AmbientLight;
  light->setColor(color);
  light->autorelease();
  return light;
}

}  // namespace engine
