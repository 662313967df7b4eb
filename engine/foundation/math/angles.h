// Scripts speak of angles in degrees, the math functions in radians.
#pragma once

namespace engine {

constexpr float pi = 3.1415927f;
constexpr float radiansPerDegree = 0.017453292f, degreesPerRadian = 57.29578f;

}  // namespace engine
