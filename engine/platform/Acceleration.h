// One sample of the accelerometer, in units of gravity and turned to how the screen is held.
#pragma once
#include "engine/foundation/base/Ref.h"

namespace engine {

class Acceleration : public Ref {
 public:
  Acceleration() = default;
  Acceleration(double x, double y, double z, double timestamp) : x(x), y(y), z(z), timestamp(timestamp) {}
  Acceleration(const Acceleration& other) : Acceleration(other.x, other.y, other.z, other.timestamp) {}

  double x = 0, y = 0, z = 0;
  double timestamp = 0;  // seconds
};

}  // namespace engine
