// A mouse button, a movement or a turn of the wheel. Points are kept in view coordinates, as a touch keeps them.
#pragma once
#include "engine/events/Event.h"
#include "engine/foundation/math/Vec2.h"

namespace engine {

class EventMouse : public Event {
 public:
  enum class MouseEventType { MOUSE_NONE, MOUSE_DOWN, MOUSE_UP, MOUSE_MOVE, MOUSE_SCROLL };

  explicit EventMouse(MouseEventType type) : Event(Type::MOUSE), mouseEventType(type) {}

  MouseEventType getMouseEventType() const { return mouseEventType; }
  int getMouseButton() const { return mouseButton; }
  void setMouseButton(int button) { mouseButton = button; }
  float getScrollX() const { return scrollX; }
  float getScrollY() const { return scrollY; }
  void setScrollData(float x, float y) {
    scrollX = x;
    scrollY = y;
  }
  float getCursorX() const { return point.x; }
  float getCursorY() const { return point.y; }
  void setCursorPosition(float x, float y);

  // ---- In the scene: the origin at the lower left ----
  Vec2 getLocation() const;
  Vec2 getPreviousLocation() const;
  Vec2 getStartLocation() const;
  Vec2 getDelta() const;

  // ---- In the view ----
  const Vec2& getLocationInView() const { return point; }
  const Vec2& getPreviousLocationInView() const { return prevPoint; }
  const Vec2& getStartLocationInView() const { return startPoint; }

 private:
  MouseEventType mouseEventType;
  int mouseButton = -1;
  float scrollX = 0, scrollY = 0;
  bool startPointCaptured = false;
  Vec2 startPoint, point, prevPoint;
};

}  // namespace engine
