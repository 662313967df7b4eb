// One phase of a gesture, for all fingers that went through it together.
#pragma once
#include <vector>

#include "engine/events/Event.h"

namespace engine {

class Touch;

class EventTouch : public Event {
 public:
  enum class EventCode { BEGAN, MOVED, ENDED, CANCELLED };
  static constexpr int MAX_TOUCHES = 15;

  EventTouch() : Event(Type::TOUCH) { touches.reserve(MAX_TOUCHES); }

  EventCode getEventCode() const { return eventCode; }
  void setEventCode(EventCode code) { eventCode = code; }
  const std::vector<Touch*>& getTouches() const { return touches; }
  void setTouches(const std::vector<Touch*>& list) { touches = list; }  // the sender keeps them alive

 private:
  EventCode eventCode = EventCode::BEGAN;
  std::vector<Touch*> touches;
};

}  // namespace engine
