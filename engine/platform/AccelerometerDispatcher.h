// Turns the device's tilts to how the screen is held and dispatches them as EventAcceleration.
// Device::setAccelerometerEnabled switches it on.
#pragma once
#include "engine/events/EventAcceleration.h"
#include "engine/foundation/base/Singleton.h"

namespace kit {
struct Tilt;
}

namespace engine {

class AccelerometerDispatcher : public Singleton<AccelerometerDispatcher> {
 public:
  void setAccelerometerEnabled(bool enabled);
  void setAccelerometerInterval(float seconds);
  void accelerometer(const kit::Tilt& sample);
};

}  // namespace engine
