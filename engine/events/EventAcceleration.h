// A sample of the accelerometer.
#pragma once
#include "engine/events/Event.h"

namespace engine {

struct Acceleration {
  double x = 0, y = 0, z = 0;  // in units of gravity
  double timestamp = 0;        // seconds, as the device stamps the sample
};

class EventAcceleration : public Event {
 public:
  explicit EventAcceleration(const Acceleration& acc) : Event(Type::ACCELERATION), acc(acc) {}

  Acceleration acc;
};

}  // namespace engine
