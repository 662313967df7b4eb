#include "engine/events/EventListenerKeyboard.h"

#include "engine/foundation/base/make.h"

namespace engine {

EventListenerKeyboard* EventListenerKeyboard::create() { return make<EventListenerKeyboard>(); }

bool EventListenerKeyboard::init() {
  return EventListener::init(Type::KEYBOARD, LISTENER_ID, [this](Event* event) {
    auto* key = static_cast<EventKeyboard*>(event);
    auto callback = key->isPressed ? onKeyPressed : onKeyReleased;  // a copy: it may replace itself
    if (callback) callback(key->keyCode, event);
  });
}

EventListenerKeyboard* EventListenerKeyboard::clone() const {
  auto* copy = create();
  copy->onKeyPressed = onKeyPressed;
  copy->onKeyReleased = onKeyReleased;
  return copy;
}

}  // namespace engine
