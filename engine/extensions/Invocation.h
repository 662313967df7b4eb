// What a control tells, and to whom: the events, a member function that hears of them, and the record of one such
// function with its object. Control::addTargetForControlEvents makes the records.
#pragma once
#include "engine/foundation/base/RefPtr.h"

namespace engine::extension {

// One event, or the sum of several. Higher bits mean nothing.
enum class ControlEventBits {
  TOUCH_DOWN = 1,
  DRAG_INSIDE = 2,
  DRAG_OUTSIDE = 4,
  DRAG_ENTER = 8,
  DRAG_EXIT = 16,
  TOUCH_UP_INSIDE = 32,  // the click
  TOUCH_UP_OUTSIDE = 64,
  TOUCH_CANCEL = 128,
  VALUE_CHANGED = 256,
};
constexpr int CONTROL_EVENT_COUNT = 9;

constexpr ControlEventBits operator|(ControlEventBits a, ControlEventBits b) {
  return ControlEventBits(int(a) | int(b));
}
constexpr bool hasBit(ControlEventBits events, int bit) { return int(events) >> bit & 1; }

// A member function of any class derived from Ref: `&Shop::bought`.
class ControlHandler {
 public:
  using Method = void (Ref::*)(Ref* sender, ControlEventBits event);

  ControlHandler() = default;
  ControlHandler(std::nullptr_t) {}
  template <class T>
  ControlHandler(void (T::*method)(Ref*, ControlEventBits)) : method(static_cast<Method>(method)) {}

  void call(Ref* target, Ref* sender, ControlEventBits event) const { (target->*method)(sender, event); }
  explicit operator bool() const { return method; }
  bool operator==(const ControlHandler&) const = default;

 private:
  Method method = nullptr;
};

class Invocation : public Ref {
 public:
  static Invocation* create(Ref* target, ControlHandler action, ControlEventBits event);
  Invocation(Ref* target, ControlHandler action, ControlEventBits event)
      : action(action), target(target), controlEvent(event) {}

  void invoke(Ref* sender);  // nothing without an action or a target
  ControlHandler getAction() const { return action; }
  Ref* getTarget() const { return target; }  // null once it has ended
  ControlEventBits getControlEvent() const { return controlEvent; }

 private:
  ControlHandler action;
  WeakPtr<Ref> target;
  ControlEventBits controlEvent;
};

}  // namespace engine::extension
