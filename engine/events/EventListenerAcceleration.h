// Gets the samples of the accelerometer while Device::setAccelerometerEnabled is on.
#pragma once
#include "engine/events/EventAcceleration.h"
#include "engine/events/EventListener.h"

namespace engine {

class EventListenerAcceleration : public EventListener {
 public:
  static inline const std::string LISTENER_ID = "__cc_acceleration";
  using Callback = std::function<void(Acceleration*, Event*)>;

  static EventListenerAcceleration* create(const Callback& callback);
  bool init(const Callback& callback);
  bool checkAvailable() const override { return true; }
  EventListenerAcceleration* clone() const override;

  Callback onAccelerationEvent;
};

}  // namespace engine
