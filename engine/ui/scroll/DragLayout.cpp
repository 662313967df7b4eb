#include "engine/ui/scroll/DragLayout.h"

#include "engine/events/Touch.h"

namespace engine::ui {

namespace {

constexpr float childCancelDistance = 5;

}  // namespace

bool DragLayout::init() {
  if (!Layout::init()) return false;
  setTouchEnabled(true);
  setClippingEnabled(true);
  return true;
}

bool DragLayout::onTouchBegan(Touch* touch, Event* event) {
  if (!Layout::onTouchBegan(touch, event)) return false;
  if (touch != childTouch) interceptingTouch = false;  // the end of the child's may have been lost
  if (!interceptingTouch) handlePress(touch);
  return true;
}

void DragLayout::onTouchMoved(Touch* touch, Event* event) {
  Layout::onTouchMoved(touch, event);
  if (!interceptingTouch) handleMove(touch);
}

void DragLayout::onTouchEnded(Touch* touch, Event* event) {
  Layout::onTouchEnded(touch, event);
  endOwnTouch(touch);
}

void DragLayout::onTouchCancelled(Touch* touch, Event* event) {
  Layout::onTouchCancelled(touch, event);
  endOwnTouch(touch);
}

void DragLayout::endOwnTouch(Touch* touch) {
  touchEndPosition = touch->getLocation();
  if (!std::exchange(interceptingTouch, false)) handleRelease(touch);
}

void DragLayout::interceptTouchFromChild(TouchEventType type, Widget* sender, Touch* touch) {
  const Vec2 location = touch->getLocation();
  switch (type) {
    case TouchEventType::BEGAN:
      interceptingTouch = true;
      childTouch = touch;
      touchBeganPosition = location;
      return handlePress(touch);
    case TouchEventType::MOVED:
      touchMovePosition = location;
      if (dragDistance(location - sender->getTouchBeganPosition()) <= childCancelDistance) return;
      sender->setHighlighted(false);
      return handleMove(touch);
    default:
      childTouch = nullptr;
      touchEndPosition = location;
      if (sender->isSwallowTouches()) interceptingTouch = false;
      return handleRelease(touch);
  }
}

void DragLayout::onEnter() {
  const RefPtr<Layout> self = this;
  Layout::onEnter();
  if (running) scheduleUpdate();
}

}  // namespace engine::ui
