// Whether a finger reaches a node. Widgets, menus and controls ask when it comes down on them, and once more when it is
// lifted: much may have changed in between, and then it must not press them.
#pragma once

namespace engine {

class Node;
class Touch;
struct Vec2;

// A view that moves its content behind a window.
class TouchWindow {
 public:
  // To a node in it: false where it clips, and everywhere while it flies.
  virtual bool letsIn(const Vec2& worldPoint, const Node* node) const = 0;
  virtual bool hasTaken(Touch* touch) const = 0;  // for a drag, from what is in it

 protected:
  static constexpr float slowestFlight = 30;  // points a second: what is slower can be aimed at
  ~TouchWindow() = default;
};

// What keeps touches from everything behind it.
class TouchShield {
 public:
  virtual bool stopsTouchAt(const Vec2& worldPoint) = 0;

 protected:
  ~TouchShield() = default;
};

bool isShown(const Node* node);  // it and all above it are visible
bool isWithinReach(const Node* node, const Vec2& worldPoint);
bool isInWindow(const Node* node);
bool isTakenFrom(const Node* node, Touch* touch);    // by a window around it
bool isCoveredSincePress(Node* node, Touch* touch);  // by a shield that was not there when the finger came down

}  // namespace engine
