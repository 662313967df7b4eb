#include "engine/platform/GLView.h"

#include <algorithm>
#include <cmath>

#include "engine/director/Director.h"
#include "engine/events/EventDispatcher.h"
#include "engine/events/EventTouch.h"
#include "engine/events/Touch.h"
#include "engine/foundation/base/numbers.h"
#include "engine/platform/EAGLView.h"
#include "engine/renderer/gl/GLStateCache.h"
#include "engine/renderer/gl/gl.h"

namespace engine {

namespace {

GLContextAttrs contextAttrs = {5, 6, 5, 0, 16, 0};

void dispatch(EventTouch::EventCode code, const std::vector<Touch*>& touches) {
  if (touches.empty()) return;
  const auto event = RefPtr<EventTouch>::adopt(new EventTouch);
  event->setEventCode(code);
  event->setTouches(touches);
  Director::getInstance()->getEventDispatcher()->dispatchEvent(event);
}

}  // namespace

GLView::GLView() = default;
GLView::~GLView() = default;

void GLView::setGLContextAttrs(const GLContextAttrs& attributes) { contextAttrs = attributes; }
const GLContextAttrs& GLView::getGLContextAttrs() { return contextAttrs; }

// ---- Frame ----

void GLView::setFrameSize(float width, float height) {
  frameSize = designSize = {width, height};
  if (policy == ResolutionPolicy::UNKNOWN) viewport = {Vec2(), frameSize};
}

void GLView::resizeFrame(float width, float height) {
  const Size before = getVisibleSize();
  frameSize = {width, height};
  // Where the game has chosen nothing, bars fill the rest: a stretched picture looks broken.
  if (policy == ResolutionPolicy::UNKNOWN) policy = ResolutionPolicy::SHOW_ALL;
  applyResolutionPolicy();
  // What the game has set stays. Only where more or less of the game can be seen do cameras and listeners hear of it.
  Director* director = Director::getInstance();
  getVisibleSize() == before ? director->setViewport() : director->setProjection(director->getProjection());
}

// ---- Design ----

void GLView::setDesignResolutionSize(float width, float height, ResolutionPolicy newPolicy) {
  if (width == 0 || height == 0) return;
  designSize = {width, height};
  policy = newPolicy;
  applyResolutionPolicy();
  Director::getInstance()->setGLDefaultValues();
}

void GLView::applyResolutionPolicy() {
  const Size frame = frameSize;
  if (!(frame.width > 0 && frame.height > 0 && designSize.width > 0 && designSize.height > 0)) return;
  scaleX = frame.width / designSize.width;
  scaleY = frame.height / designSize.height;
  switch (policy) {
    case ResolutionPolicy::NO_BORDER:
      scaleX = scaleY = std::max(scaleX, scaleY);
      break;
    case ResolutionPolicy::SHOW_ALL:
      scaleX = scaleY = std::min(scaleX, scaleY);
      break;
    case ResolutionPolicy::FIXED_HEIGHT:
      scaleX = scaleY;
      designSize.width = std::ceil(frame.width / scaleY);
      break;
    case ResolutionPolicy::FIXED_WIDTH:
      scaleY = scaleX;
      designSize.height = std::ceil(frame.height / scaleX);
      break;
    case ResolutionPolicy::EXACT_FIT:
    case ResolutionPolicy::UNKNOWN:
      break;
  }
  viewport.size = {designSize.width * scaleX, designSize.height * scaleY};
  viewport.origin = {(frame.width - viewport.size.width) / 2, (frame.height - viewport.size.height) / 2};
  Director::getInstance()->setWinSize(designSize);
}

Size GLView::getVisibleSize() const {
  return policy == ResolutionPolicy::NO_BORDER ? Size(frameSize.width / scaleX, frameSize.height / scaleY) : designSize;
}

Vec2 GLView::getVisibleOrigin() const {
  if (policy != ResolutionPolicy::NO_BORDER) return {};
  const Size visible = getVisibleSize();
  return {(designSize.width - visible.width) / 2, (designSize.height - visible.height) / 2};
}

// ---- Where the design lies in the frame ----

// 800 points of 2.1 pixels are 1679.9999.
int GLView::wholePixels(float pixels) {
  const float nearest = std::round(pixels);
  return toInt(std::abs(pixels - nearest) < 0.01f ? nearest : pixels);
}

void GLView::setViewPortInPoints(float x, float y, float width, float height) {
  GL::viewport({wholePixels(x * scaleX + viewport.origin.x), wholePixels(y * scaleY + viewport.origin.y),
                wholePixels(width * scaleX), wholePixels(height * scaleY)});
}

void GLView::setScissorInPoints(float x, float y, float width, float height) {
  const int left = wholePixels(x * scaleX + viewport.origin.x), bottom = wholePixels(y * scaleY + viewport.origin.y);
  // GL refuses a negative size and would go on with the rectangle before.
  const int across = std::max(wholePixels(width * scaleX), 0), up = std::max(wholePixels(height * scaleY), 0);
  GL::scissor({left, bottom, across, up});
  scissor = Rect(float(left), float(bottom), float(across), float(up));
}

void GLView::setScissorEnabled(bool enabled) {
  scissorEnabled = enabled;
  GL::setEnabled(GL_SCISSOR_TEST, enabled);
}

Rect GLView::getScissorRect() const {
  const Rect box = scissor.value_or(Rect({}, frameSize));
  return {(box.origin.x - viewport.origin.x) / scaleX, (box.origin.y - viewport.origin.y) / scaleY,
          box.size.width / scaleX, box.size.height / scaleY};
}

// ---- Touches ----

void GLView::handleTouchesBegin(int count, const std::intptr_t* identifiers, const float* xs, const float* ys) {
  RefPtr<GLView> self = this;
  std::vector<RefPtr<Touch>> kept;  // a callback may cancel what it is told of
  std::vector<Touch*> list;
  for (int i = 0; i < count; ++i) {
    if (slotOfIdentifier.contains(identifiers[i])) continue;
    auto slot = std::ranges::find(slots, nullptr, &RefPtr<Touch>::get);
    if (slot == std::end(slots)) continue;
    *slot = RefPtr<Touch>::adopt(new Touch);
    const int id = int(slot - slots);
    const Vec2 point = toDesign(xs[i], ys[i]);
    (*slot)->setTouchInfo(id, point.x, point.y);
    slotOfIdentifier[identifiers[i]] = id;
    kept.push_back(*slot);
    list.push_back(*slot);
  }
  dispatch(EventTouch::EventCode::BEGAN, list);
}

void GLView::handleTouchesMove(int count, const std::intptr_t* identifiers, const float* xs, const float* ys) {
  RefPtr<GLView> self = this;
  std::vector<RefPtr<Touch>> kept;
  std::vector<Touch*> list;
  for (int i = 0; i < count; ++i) {
    auto entry = slotOfIdentifier.find(identifiers[i]);
    if (entry == slotOfIdentifier.end()) continue;
    const Vec2 point = toDesign(xs[i], ys[i]);
    Touch* touch = slots[entry->second];
    touch->setTouchInfo(entry->second, point.x, point.y);
    kept.push_back(touch);
    list.push_back(touch);
  }
  dispatch(EventTouch::EventCode::MOVED, list);
}

void GLView::handleTouchesEnd(int count, const std::intptr_t* identifiers, const float* xs, const float* ys) {
  finishTouches(false, count, identifiers, xs, ys);
}
void GLView::handleTouchesCancel(int count, const std::intptr_t* identifiers, const float* xs, const float* ys) {
  finishTouches(true, count, identifiers, xs, ys);
}

void GLView::finishTouches(bool cancelled, int count, const std::intptr_t* identifiers, const float* xs,
                           const float* ys) {
  RefPtr<GLView> self = this;
  std::vector<RefPtr<Touch>> kept;  // they leave their slots before the listeners hear of it
  std::vector<Touch*> list;
  for (int i = 0; i < count; ++i) {
    auto entry = slotOfIdentifier.find(identifiers[i]);
    if (entry == slotOfIdentifier.end()) continue;
    const int id = entry->second;
    const Vec2 point = toDesign(xs[i], ys[i]);
    kept.push_back(std::exchange(slots[id], nullptr));
    kept.back()->setTouchInfo(id, point.x, point.y);
    list.push_back(kept.back());
    slotOfIdentifier.erase(entry);
  }
  dispatch(cancelled ? EventTouch::EventCode::CANCELLED : EventTouch::EventCode::ENDED, list);
}

std::vector<Touch*> GLView::getAllTouches() const {
  std::vector<Touch*> all;
  for (const auto& touch : slots)
    if (touch) all.push_back(touch);
  return all;
}

void GLView::takeTouches(GLView& from) {
  std::swap(slots, from.slots);
  std::swap(slotOfIdentifier, from.slotOfIdentifier);
  if (getEAGLView() && from.getEAGLView()) getEAGLView()->takeTouches(*from.getEAGLView());
}

}  // namespace engine
