// Keys as a game hears of them: by number, when they go down and when they are released. A view that edits a text gets
// them instead (view.h).
#pragma once
#include <functional>

namespace kit {

// A key that types a character has the number of that character without Shift: Key('w').
enum class Key {
  Escape = 7,
  Backspace = 8,
  Tab = 9,
  Return = 13,
  Menu = 18,
  Delete = 127,
  Left = 159,
  Right,
  Up,
  Down,
  Home,
  End,
  PageUp,
  PageDown,
  Insert,
  Shift = 170,
  Control,
  Alt,
  F1 = 181,  // and so on to F12
};
void setKeyHandler(std::function<void(Key key, bool pressed)> handler);

}  // namespace kit
