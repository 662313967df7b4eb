// Gets mouse buttons, movements and the wheel. The events are of class EventMouse.
#pragma once
#include "engine/events/EventListener.h"

namespace engine {

class EventListenerMouse : public EventListener {
 public:
  static inline const std::string LISTENER_ID = "__cc_mouse";

  static EventListenerMouse* create();
  bool init();
  bool checkAvailable() const override { return true; }
  EventListenerMouse* clone() const override;

  std::function<void(Event*)> onMouseDown;
  std::function<void(Event*)> onMouseUp;
  std::function<void(Event*)> onMouseMove;
  std::function<void(Event*)> onMouseScroll;
};

}  // namespace engine
