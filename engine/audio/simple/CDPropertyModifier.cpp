#include "engine/audio/simple/CDPropertyModifier.h"

#include <cmath>

namespace simpleaudio {

float CDFloatInterpolator::interpolate(float t) const {
  if (!(t < 1)) return end;
  const float way = end - start;
  switch (interpolationType) {
    case Linear:
      return start + way * t;
    case SCurve:
      return start + way * t * t * (3 - 2 * t);
    case Exponential:
      if (way <= 0) return start + way * (1 - std::exp2(-10 * t));
      return t == 0 ? start : start + way * (std::exp2(10 * (t - 1)) - 0.001f);
  }
  return 0;
}

}  // namespace simpleaudio
