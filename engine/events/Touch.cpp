#include "engine/events/Touch.h"

#include "engine/director/Director.h"
#include "engine/events/EventListenerTouch.h"

namespace engine {

void Touch::setTouchInfo(int newId, float x, float y) {
  id = newId;
  prevPoint = point;
  point.set(x, y);
  if (startPointCaptured) return;
  startPoint = prevPoint = point;
  startPointCaptured = true;
}

Vec2 Touch::getLocation() const { return Director::getInstance()->convertToGL(point); }
Vec2 Touch::getPreviousLocation() const { return Director::getInstance()->convertToGL(prevPoint); }
Vec2 Touch::getStartLocation() const { return Director::getInstance()->convertToGL(startPoint); }
Vec2 Touch::getDelta() const { return getLocation() - getPreviousLocation(); }

bool Touch::Hearer::operator==(const EventListenerTouch* other) const { return listener == other; }

}  // namespace engine
