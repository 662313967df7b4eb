// A key that went down or up.
#pragma once
#include "engine/events/Event.h"

namespace engine {

class EventKeyboard : public Event {
 public:
  // The keys that a game hears of; BACK is Escape. A script may send others by their number.
  enum class KeyCode { NONE = 0, BACK = 7, MENU = 18, LEFT = 159, RIGHT = 160, UP = 161, DOWN = 162 };

  EventKeyboard(KeyCode keyCode, bool isPressed) : Event(Type::KEYBOARD), keyCode(keyCode), isPressed(isPressed) {}

  const KeyCode keyCode;
  const bool isPressed;
};

}  // namespace engine
