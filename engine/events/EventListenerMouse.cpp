#include "engine/events/EventListenerMouse.h"

#include "engine/events/EventMouse.h"
#include "engine/foundation/base/make.h"

namespace engine {

EventListenerMouse* EventListenerMouse::create() { return make<EventListenerMouse>(); }

bool EventListenerMouse::init() {
  return EventListener::init(Type::MOUSE, LISTENER_ID, [this](Event* event) {
    std::function<void(Event*)> callback;  // a copy: it may replace itself
    switch (static_cast<EventMouse*>(event)->getMouseEventType()) {
      case EventMouse::MouseEventType::MOUSE_DOWN:
        callback = onMouseDown;
        break;
      case EventMouse::MouseEventType::MOUSE_UP:
        callback = onMouseUp;
        break;
      case EventMouse::MouseEventType::MOUSE_MOVE:
        callback = onMouseMove;
        break;
      case EventMouse::MouseEventType::MOUSE_SCROLL:
        callback = onMouseScroll;
        break;
      case EventMouse::MouseEventType::MOUSE_NONE:
        break;
    }
    if (callback) callback(event);
  });
}

EventListenerMouse* EventListenerMouse::clone() const {
  auto* copy = create();
  copy->onMouseDown = onMouseDown;
  copy->onMouseUp = onMouseUp;
  copy->onMouseMove = onMouseMove;
  copy->onMouseScroll = onMouseScroll;
  return copy;
}

}  // namespace engine
