// The mouse as a game hears of it. Its left button is a finger too, which views hear of first.
#pragma once
#include <functional>

#include "kit/geometry.h"

namespace kit {

struct MouseEvent {
  enum Kind { Pressed = 1, Released, Moved, Scrolled } kind;
  int button;      // 0 left, 1 right, 2 middle; for a move and the wheel the one that is down, or -1
  Point start;     // where that button went down; without one, the previous place
  Point previous;  // in the window, as all three
  Point place;
  Point scroll;  // one for each notch of the wheel: to the right and up
};
void setMouseHandler(std::function<void(const MouseEvent&)> handler);

}  // namespace kit
