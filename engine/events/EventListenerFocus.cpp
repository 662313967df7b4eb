#include "engine/events/EventListenerFocus.h"

#include "engine/events/EventFocus.h"
#include "engine/foundation/base/make.h"

namespace engine {

EventListenerFocus* EventListenerFocus::create() { return make<EventListenerFocus>(); }

bool EventListenerFocus::init() {
  return EventListener::init(Type::FOCUS, LISTENER_ID, [this](Event* event) {
    auto* focus = static_cast<EventFocus*>(event);
    auto callback = onFocusChanged;  // a copy: it may replace itself
    if (callback) callback(focus->widgetLoseFocus, focus->widgetGetFocus);
  });
}

EventListenerFocus* EventListenerFocus::clone() const {
  auto* copy = create();
  copy->onFocusChanged = onFocusChanged;
  return copy;
}

}  // namespace engine
