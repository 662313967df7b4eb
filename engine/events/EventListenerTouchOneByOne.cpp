#include "engine/events/EventListenerTouchOneByOne.h"

#include "engine/foundation/base/make.h"

namespace engine {

EventListenerTouchOneByOne* EventListenerTouchOneByOne::create() { return make<EventListenerTouchOneByOne>(); }

bool EventListenerTouchOneByOne::init() { return EventListener::init(Type::TOUCH_ONE_BY_ONE, LISTENER_ID, nullptr); }

EventListenerTouchOneByOne* EventListenerTouchOneByOne::clone() const {
  auto* copy = create();
  copy->onTouchBegan = onTouchBegan;
  copy->onTouchMoved = onTouchMoved;
  copy->onTouchEnded = onTouchEnded;
  copy->onTouchCancelled = onTouchCancelled;
  copy->letGo = letGo;
  copy->claimedTouches = claimedTouches;
  copy->needSwallow = needSwallow;
  return copy;
}

}  // namespace engine
