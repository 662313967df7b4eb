// Whether a finger reaches a node. What can be pressed asks isWithinReach when the finger comes down on it, and
// isStillPressedBy when it is lifted: much may have changed in between. It checks for itself whether it is enabled,
// whether the finger is still over it, and whether a view clips it there by now, as TableView does.
#pragma once

namespace engine {

class Node;
class Touch;
struct Rect;
struct Vec2;

// What clips its content, or moves it.
class TouchGate {
 public:
  // Whether a finger there reaches this node in it: not where it clips, nor while its content flies. Nodes that see to
  // both themselves are always let in, as widgets are in a list.
  virtual bool letsIn(const Vec2& worldPoint, const Node* node) const = 0;

 protected:
  ~TouchGate() = default;
};

// A view that moves its content behind a window.
class TouchWindow {
 public:
  virtual bool hasTaken(Touch* touch) const = 0;  // the player drags the view with it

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
bool isInTouchWindow(const Node* node);
// By a view around it that the player drags: only what does not swallow its touches has to ask.
bool isTakenFrom(const Node* node, Touch* touch);
bool isDrag(float way);  // in points: a finger that taps may tremble
bool isPointIn(const Vec2& worldPoint, const Node* node, const Rect& area);  // of the node, however it is turned

}  // namespace engine
