// Gets the keys that go down and up.
#pragma once
#include "engine/events/EventKeyboard.h"
#include "engine/events/EventListener.h"

namespace engine {

class EventListenerKeyboard : public EventListener {
 public:
  static inline const std::string LISTENER_ID = "__cc_keyboard";

  static EventListenerKeyboard* create();
  bool init();
  bool checkAvailable() const override { return onKeyPressed || onKeyReleased; }
  EventListenerKeyboard* clone() const override;

  std::function<void(EventKeyboard::KeyCode, Event*)> onKeyPressed;
  std::function<void(EventKeyboard::KeyCode, Event*)> onKeyReleased;
};

}  // namespace engine
