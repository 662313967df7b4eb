#include "engine/ui/scroll/DragLayout.h"

#include "engine/director/Director.h"
#include "engine/events/Touch.h"

namespace engine::ui {

namespace {

constexpr float dragBegins = 5;      // points from the press on, and then it is no tap
constexpr float slowestFlight = 30;  // points a second: what is slower can be aimed at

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
  if (!interceptingTouch) press(touch);
  return true;
}

void DragLayout::press(Touch* touch) {
  if (wasFlyingUnder(touch)) {
    stoppingTouch = touch;
    loseTouch(touch);
  }
  handlePress(touch);
}

bool DragLayout::isFlying() const {
  if (Director::getInstance()->isPaused()) return false;  // then everything stands still
  return flightSpeed() > slowestFlight;
}

bool DragLayout::wasFlyingUnder(Touch* touch) const { return touch == stoppingTouch || isFlying(); }

void DragLayout::onTouchMoved(Touch* touch, Event* event) {
  Layout::onTouchMoved(touch, event);
  if (isNoTap(touch)) loseTouch(touch);
  if (!interceptingTouch) follow(touch);
}

// Measured from the finger's own start: the view and the widget in it may hold several.
bool DragLayout::isNoTap(Touch* touch) const {
  return dragDistance(touch->getLocation() - touch->getStartLocation()) > dragBegins;
}

void DragLayout::follow(Touch* touch) {
  const Vec2 way = convertToNodeSpace(touch->getLocation()) - convertToNodeSpace(touch->getStartLocation());
  const Vec2 along = alongDirection(way);
  const bool aside = along.length() < (way - along).length();  // it moves a slider, say
  if (hasLost(touch) && !aside && isDrag(along.length())) draggingTouch = touch;
  handleMove(touch);
}

void DragLayout::onTouchEnded(Touch* touch, Event* event) {
  Layout::onTouchEnded(touch, event);
  endOwnTouch(touch);
}

void DragLayout::letGo(Touch* touch, Event* event) {
  Layout::letGo(touch, event);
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
      touchBeganPosition = touchMovePosition = location;
      return press(touch);
    case TouchEventType::MOVED: {
      const bool heard = std::exchange(touchMovePosition, location) == location;  // two widgets may have the touch
      if (!hasLost(touch) && !isNoTap(touch)) return;
      loseTouch(touch);
      sender->loseTouch(touch);
      if (!heard) follow(touch);
      return;
    }
    default:
      childTouch = nullptr;
      touchEndPosition = location;
      if (sender->isSwallowTouches()) interceptingTouch = false;
      return handleRelease(touch);
  }
}

// Widgets take the touch that stops it, and lose it. Menus and controls would keep the touch from the view.
bool DragLayout::letsIn(const Vec2& worldPoint, const Node* node) const {
  return Layout::letsIn(worldPoint, node) && (dynamic_cast<const Widget*>(node) || !isFlying());
}

bool DragLayout::hasTaken(Touch* touch) const { return touch == draggingTouch; }

void DragLayout::onEnter() {
  const RefPtr<Layout> self = this;
  Layout::onEnter();
  if (isRunning()) scheduleUpdate();
}

}  // namespace engine::ui
