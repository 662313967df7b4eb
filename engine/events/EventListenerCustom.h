// Gets the events of one name. EventDispatcher::addCustomEventListener makes and registers one in a single call.
#pragma once
#include "engine/events/EventListener.h"

namespace engine {

class EventCustom;

class EventListenerCustom : public EventListener {
 public:
  using Callback = std::function<void(EventCustom*)>;

  static EventListenerCustom* create(const std::string& eventName, const Callback& callback);
  bool init(const std::string& eventName, const Callback& callback);
  bool checkAvailable() const override { return onEvent && onCustomEvent; }
  EventListenerCustom* clone() const override;

  // For the engine's own: it stays when a game removes all listeners, or all of the event.
  void setPermanent() { permanent = true; }
  bool isPermanent() const { return permanent; }

 protected:
  Callback onCustomEvent;
  bool permanent = false;
};

}  // namespace engine
