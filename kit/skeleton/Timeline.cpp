#include "kit/skeleton/Timeline.h"

namespace kit::skeleton {

Curve Curve::stepped() {
  Curve curve;
  curve.ends = {{1, 0}};
  return curve;
}

Curve Curve::bezier(Point first, Point second) {
  constexpr int pieces = 10;
  Curve curve;
  for (int i = 1; i <= pieces; ++i) {
    const float done = float(i) / pieces, left = 1 - done;
    curve.ends.push_back(first * (3 * left * left * done) + second * (3 * left * done * done) +
                         Point{1, 1} * (done * done * done));
  }
  return curve;
}

float Curve::wayAt(float fraction) const {
  Point start;
  for (const Point& end : ends) {
    if (end.x >= fraction && end.x > start.x) return between(start.y, end.y, (fraction - start.x) / (end.x - start.x));
    start = end;
  }
  return fraction;
}

}  // namespace kit::skeleton
