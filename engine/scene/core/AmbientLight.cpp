#include "engine/scene/core/AmbientLight.h"

#include "engine/foundation/base/make.h"

namespace engine {

AmbientLight* AmbientLight::create(const Color3B& color) {
  auto* light = autoreleased(new AmbientLight);
  light->setColor(color);
  return light;
}

}  // namespace engine
