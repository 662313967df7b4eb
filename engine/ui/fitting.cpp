#include "engine/ui/fitting.h"

#include "engine/scene/core/Node.h"

namespace engine::ui {

Vec2 scaleToFit(Node* renderer, const Size& box, bool keepSize) {
  const Size size = renderer->getContentSize();
  const bool scaled = !keepSize && size.width > 0 && size.height > 0;
  const Vec2 scale = scaled ? Vec2(box.width / size.width, box.height / size.height) : Vec2(1, 1);
  renderer->setScale(scale.x, scale.y);
  renderer->setPosition(box.width / 2, box.height / 2);
  return scale;
}

}  // namespace engine::ui
