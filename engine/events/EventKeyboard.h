// A key that went down or up.
#pragma once
#include "engine/events/Event.h"

namespace engine {

class EventKeyboard : public Event {
 public:
  // A key that types a character has the number of that character without Shift, from 32 to 126.
  enum class KeyCode {
    NONE,
    BACK = 7,
    ESCAPE = BACK,
    BACKSPACE,
    TAB,
    RETURN = 13,
    MENU = 18,
    SPACE = 32,
    DELETE = 127,
    LEFT = 159,
    RIGHT,
    UP,
    DOWN,
    HOME,
    END,
    PAGE_UP,
    PAGE_DOWN,
    INSERT,
    SHIFT = 170,
    CONTROL,
    ALT,
    F1 = 181,
    F2,
    F3,
    F4,
    F5,
    F6,
    F7,
    F8,
    F9,
    F10,
    F11,
    F12
  };

  EventKeyboard(KeyCode keyCode, bool isPressed) : Event(Type::KEYBOARD), keyCode(keyCode), isPressed(isPressed) {}

  const KeyCode keyCode;
  const bool isPressed;
};

}  // namespace engine
