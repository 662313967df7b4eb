// An event that goes by a name of the sender's choice.
#pragma once
#include "engine/events/Event.h"

namespace engine {

class EventCustom : public Event {
 public:
  explicit EventCustom(const std::string& eventName) : Event(Type::CUSTOM), eventName(eventName) {}

  const std::string& getEventName() const { return eventName; }
  void* getUserData() const { return userData; }  // the sender's own
  void setUserData(void* data) { userData = data; }
  const std::string& getDataString() const { return dataString; }
  void setDataString(const std::string& text) { dataString = text; }

 private:
  void* userData = nullptr;
  std::string eventName;
  std::string dataString;
};

}  // namespace engine
