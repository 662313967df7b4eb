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

 protected:
  Callback onCustomEvent;
};

}  // namespace engine
