// Whether a finger reaches a node. Widgets, menus, controls and tables ask when it comes down on them, and once more
// when it is lifted: much may have changed in between, and then it must not press them. Beside that each asks what only
// its own kind minds.
#pragma once

namespace engine {

class Node;
class Touch;
struct Rect;
struct Vec2;

// A view that moves its content behind a window.
class TouchWindow {
 public:
  // To a node in it: not where it clips, nor while it flies, unless the node heeds these itself.
  virtual bool letsIn(const Vec2& worldPoint, const Node* node) const = 0;
  virtual bool hasTaken(Touch* touch) const = 0;  // for a drag, from what is in it

 protected:
  ~TouchWindow() = default;
};

// What keeps touches from everything behind it.
class TouchShield {
 public:
  virtual bool stopsTouchAt(const Vec2& worldPoint) = 0;

 protected:
  ~TouchShield() = default;
};

bool isShown(const Node* node);                                // it and all above it are visible
bool isWithinReach(const Node* node, const Vec2& worldPoint);  // when the finger comes down
bool isStillPressedBy(Node* node, Touch* touch);               // when it is lifted: it is shown, and not covered since
bool isInWindow(const Node* node);
bool isTakenFrom(const Node* node, Touch* touch);                            // by a window around it
bool isPointIn(const Vec2& worldPoint, const Node* node, const Rect& area);  // of the node, however it is turned

}  // namespace engine
