// One phase of a gesture, for all fingers that went through it together.
#pragma once
#include <vector>

#include "engine/events/Event.h"
#include "engine/events/Touch.h"
#include "engine/foundation/base/Vector.h"

namespace engine {

class EventTouch : public Event {
 public:
  enum class EventCode { BEGAN, MOVED, ENDED, CANCELLED };
  static constexpr int MAX_TOUCHES = 15;

  EventTouch() : Event(Type::TOUCH) { touches.reserve(MAX_TOUCHES); }

  EventCode getEventCode() const { return eventCode; }
  void setEventCode(EventCode code) { eventCode = code; }
  const Vector<Touch*>& getTouches() const { return touches; }
  void setTouches(const std::vector<Touch*>& list) {
    touches.clear();
    for (Touch* touch : list) touches.pushBack(touch);
  }

 private:
  EventCode eventCode = EventCode::BEGAN;
  Vector<Touch*> touches;
};

}  // namespace engine
