// Gets all fingers of a phase in one call: for pinches and other gestures of several fingers.
#pragma once
#include <vector>

#include "engine/events/EventListenerTouch.h"

namespace engine {

class EventListenerTouchAllAtOnce : public EventListenerTouch {
 public:
  static inline const std::string LISTENER_ID = "__cc_touch_all_at_once";
  using Callback = std::function<void(const std::vector<Touch*>&, Event*)>;

  static EventListenerTouchAllAtOnce* create();
  bool init();
  bool checkAvailable() const override;
  EventListenerTouchAllAtOnce* clone() const override;

  Callback onTouchesBegan;
  Callback onTouchesMoved;
  Callback onTouchesEnded;
  Callback onTouchesCancelled;
};

}  // namespace engine
