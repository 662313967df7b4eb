#include "engine/events/EventListenerTouchAllAtOnce.h"

#include "engine/foundation/base/make.h"

namespace engine {

EventListenerTouchAllAtOnce* EventListenerTouchAllAtOnce::create() { return make<EventListenerTouchAllAtOnce>(); }

bool EventListenerTouchAllAtOnce::init() { return EventListener::init(Type::TOUCH_ALL_AT_ONCE, LISTENER_ID, nullptr); }

bool EventListenerTouchAllAtOnce::checkAvailable() const {
  return onTouchesBegan || onTouchesMoved || onTouchesEnded || onTouchesCancelled;
}

EventListenerTouchAllAtOnce* EventListenerTouchAllAtOnce::clone() const {
  auto* copy = create();
  copy->onTouchesBegan = onTouchesBegan;
  copy->onTouchesMoved = onTouchesMoved;
  copy->onTouchesEnded = onTouchesEnded;
  copy->onTouchesCancelled = onTouchesCancelled;
  copy->letGo = letGo;
  return copy;
}

}  // namespace engine
