#include "engine/events/EventListenerAcceleration.h"

#include "engine/foundation/base/make.h"

namespace engine {

EventListenerAcceleration* EventListenerAcceleration::create(const Callback& callback) {
  return make<EventListenerAcceleration>(callback);
}

bool EventListenerAcceleration::init(const Callback& callback) {
  onAccelerationEvent = callback;
  return EventListener::init(Type::ACCELERATION, LISTENER_ID, [this](Event* event) {
    auto called = onAccelerationEvent;  // a copy: it may replace itself
    if (called) called(&static_cast<EventAcceleration*>(event)->acc, event);
  });
}

EventListenerAcceleration* EventListenerAcceleration::clone() const { return create(onAccelerationEvent); }

}  // namespace engine
