#include "engine/scene/offscreen/ScissorClip.h"

#include <algorithm>
#include <cfloat>
#include <cmath>
#include <vector>

#include "engine/director/Director.h"
#include "engine/foundation/math/Mat4.h"
#include "engine/foundation/math/Vec3.h"
#include "engine/foundation/math/angles.h"
#include "engine/platform/GLView.h"
#include "engine/renderer/gl/GLStateCache.h"
#include "engine/renderer/queue/Renderer.h"
#include "engine/scene/core/Viewpoint.h"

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

// The rectangle around the region in what is drawn into now, as GLView::setScissorInPoints takes it.
Rect inPicture(const GLView* view, const Rect& region, const Mat4& transform, bool enlarged) {
  const Director* director = Director::getInstance();
  const Mat4 project = director->getMatrix(Director::MatrixStackType::PROJECTION) * transform;
  // In perspective the scene is a trifle larger than the window. Boxes of whole pixels must not shrink or grow by that.
  const float tooLarge = enlarged ? director->getWinSize().height / 2 / (director->getZEye() * std::tan(pi / 6)) : 1;
  Vec2 low(FLT_MAX, FLT_MAX), high(-FLT_MAX, -FLT_MAX);  // -1 to 1: from one border of the picture to the other
  bool behind = false;
  for (float x : {region.getMinX(), region.getMaxX()})
    for (float y : {region.getMinY(), region.getMaxY()}) {
      Vec4 corner(x, y, 0, 1);
      project.transformVector(&corner);
      behind = behind || !(corner.w > 0);
      if (corner.w != 1) corner.w *= tooLarge;
      low = {std::min(low.x, corner.x / corner.w), std::min(low.y, corner.y / corner.w)};
      high = {std::max(high.x, corner.x / corner.w), std::max(high.y, corner.y / corner.w)};
    }
  if (behind) {  // the camera, where it has no end
    low = {-1, -1};
    high = {1, 1};
  }
  const GL::Box& picture = GL::getViewport();
  const Vec2& window = view->getViewPortRect().origin;
  const float halfWidth = float(picture.width) / 2, halfHeight = float(picture.height) / 2;
  return {(float(picture.x) + (low.x + 1) * halfWidth - window.x) / view->getScaleX(),
          (float(picture.y) + (low.y + 1) * halfHeight - window.y) / view->getScaleY(),
          (high.x - low.x) * halfWidth / view->getScaleX(), (high.y - low.y) * halfHeight / view->getScaleY()};
}

void open(const Rect& region, const Mat4& transform, bool enlarged) {
  GLView* view = Director::getInstance()->getOpenGLView();
  if (!view) return;
  outer.push_back({view->isScissorEnabled(), view->getScissorRect()});
  Rect box = inPicture(view, region, transform, enlarged);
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
  const bool enlarged = Viewpoint::current().planeToTarget.m[11] != 0;  // what is drawn into is in perspective
  before.func = [region, transform, enlarged] { open(region, transform, enlarged); };
  renderer->addCommand(&before);
}

void ScissorClip::end(Renderer* renderer, float globalOrder) {
  after.init(globalOrder);
  after.func = close;
  renderer->addCommand(&after);
}

}  // namespace engine
