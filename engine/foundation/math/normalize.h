// The one rule by which vectors and quaternions are brought to length 1.
#pragma once
#include <cmath>

namespace engine {

constexpr float shortestDirection = 2e-37f;  // anything shorter has no direction, and a matrix no inverse

template <float Shortest = shortestDirection, class... Floats>
void scaleToLengthOne(Floats&... components) {
  float squares = (... + (components * components));
  if (squares == 1) return;  // exact ones keep every bit
  float length = std::sqrt(squares);
  if (length < Shortest) return;
  float factor = 1 / length;
  ((components *= factor), ...);
}

}  // namespace engine
