// What listeners for touches have in common, whether they get each finger on its own or all at once.
#pragma once
#include "engine/events/EventListener.h"

namespace engine {

class Touch;

class EventListenerTouch : public EventListener {
 public:
  // Called in place of "cancelled" when the listener's own callback paused it, changed the scene or disabled the
  // dispatcher as the finger went down. Set it where one function of the game hears all phases: one that does the same
  // at each would open two shops, or close one screen too many.
  std::function<void(Touch*, Event*)> letGo;
};

}  // namespace engine
