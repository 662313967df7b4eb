#include "engine/scene/offscreen/ScissorClip.h"
#include "engine/foundation/math/AffineTransform.h"

#include <algorithm>
#include <vector>

#include "engine/director/Director.h"
#include "engine/platform/GLView.h"
#include "engine/renderer/queue/Renderer.h"
#include "engine/scene/offscreen/DrawTarget.h"

namespace engine {

namespace {

struct Scissor {
  bool enabled;
  Rect box;
};
std::vector<Scissor> outer;  // those that open clips have replaced

void set(GLView* view, const Scissor& scissor) {
  // The view cuts off fractions of pixels, also those that come from dividing and multiplying by its scale.
  constexpr float slack = 0.01f;
  float x = slack / view->getScaleX(), y = slack / view->getScaleY();
  const auto& [origin, size] = scissor.box;
  view->setScissorInPoints(origin.x + x, origin.y + y, size.width + x, size.height + y);
  view->setScissorEnabled(scissor.enabled);
}

void open(const Rect& world) {
  GLView* view = Director::getInstance()->getOpenGLView();
  if (!view) return;
  outer.push_back({view->isScissorEnabled(), view->getScissorRect()});
  Rect box = DrawTarget::toView(world);
  if (outer.back().enabled) {
    const Rect& around = outer.back().box;
    float left = std::max(box.getMinX(), around.getMinX()), bottom = std::max(box.getMinY(), around.getMinY());
    float right = std::min(box.getMaxX(), around.getMaxX()), top = std::min(box.getMaxY(), around.getMaxY());
    box = right > left && top > bottom ? Rect(left, bottom, right - left, top - bottom) : Rect(left, bottom, 0, 0);
  }
  set(view, {true, box});
}

void close() {
  GLView* view = Director::getInstance()->getOpenGLView();
  if (!view || outer.empty()) return;
  set(view, outer.back());
  outer.pop_back();
}

}  // namespace

void ScissorClip::begin(Renderer* renderer, float globalOrder, const Rect& region, const Mat4& transform) {
  before.init(globalOrder);
  before.func = [world = RectApplyTransform(region, transform)] { open(world); };
  renderer->addCommand(&before);
}

void ScissorClip::end(Renderer* renderer, float globalOrder) {
  after.init(globalOrder);
  after.func = close;
  renderer->addCommand(&after);
}

}  // namespace engine
