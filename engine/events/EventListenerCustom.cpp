#include "engine/events/EventListenerCustom.h"

#include "engine/events/EventCustom.h"
#include "engine/foundation/base/make.h"

namespace engine {

EventListenerCustom* EventListenerCustom::create(const std::string& eventName, const Callback& callback) {
  return make<EventListenerCustom>(eventName, callback);
}

bool EventListenerCustom::init(const std::string& eventName, const Callback& callback) {
  onCustomEvent = callback;
  return EventListener::init(Type::CUSTOM, eventName,
                             [this](Event* event) { onCustomEvent(static_cast<EventCustom*>(event)); });
}

EventListenerCustom* EventListenerCustom::clone() const { return create(getListenerID(), onCustomEvent); }

}  // namespace engine
