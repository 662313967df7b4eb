#include "engine/events/EventMouse.h"

#include "engine/director/Director.h"

namespace engine {

void EventMouse::setCursorPosition(float x, float y) {
  prevPoint = point;
  point.set(x, y);
  if (startPointCaptured) return;
  startPoint = prevPoint = point;
  startPointCaptured = true;
}

Vec2 EventMouse::getLocation() const { return Director::getInstance()->convertToGL(point); }
Vec2 EventMouse::getPreviousLocation() const { return Director::getInstance()->convertToGL(prevPoint); }
Vec2 EventMouse::getStartLocation() const { return Director::getInstance()->convertToGL(startPoint); }
Vec2 EventMouse::getDelta() const { return getLocation() - getPreviousLocation(); }

}  // namespace engine
