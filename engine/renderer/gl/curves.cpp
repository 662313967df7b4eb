/*
 * Works out points at even steps of a parameter, with both ends included. The four functions share
 * one loop and differ only in the formula that turns a step's number into a point. Numbers of
 * segments out of range give an empty list.
 */
#include "engine/renderer/gl/curves.h"

#include <cmath>

#include "engine/foundation/base/numbers.h"
#include "engine/foundation/math/PointArray.h"
#include "engine/foundation/math/angles.h"

namespace engine {

namespace {

constexpr int mostSegments = 1 << 20;  // more is a script's mistake

template <class PointAt>
std::vector<Vec2> pointsAlong(int segments, PointAt pointAt) {
  std::vector<Vec2> points;
  if (segments < 1 || segments > mostSegments) return points;
  points.reserve(std::size_t(segments) + 1);
  for (int i = 0; i <= segments; ++i) points.push_back(pointAt(i));
  return points;
}

}  // namespace

std::vector<Vec2> circlePoints(const Vec2& center, float radius, float angle, int segments, float scaleX,
                               float scaleY) {
  return pointsAlong(segments, [&](int i) {
    // Four segments from angle 0 give 0, 90, 180, 270 and 360 degrees. The scales stretch the
    // offsets from the center, not the center itself.
    float radians = float(i) * (2 * pi / float(segments)) + angle;
    return Vec2(center.x + radius * std::cos(radians) * scaleX, center.y + radius * std::sin(radians) * scaleY);
  });
}

std::vector<Vec2> quadBezierPoints(const Vec2& origin, const Vec2& control, const Vec2& destination, int segments) {
  return pointsAlong(segments, [&](int i) {
    // The three weights add up to 1: at t = 0.5 they are 0.25, 0.5 and 0.25.
    float t = float(i) / float(segments), s = 1 - t;
    return origin * (s * s) + control * (2 * s * t) + destination * (t * t);
  });
}

std::vector<Vec2> cubicBezierPoints(const Vec2& origin, const Vec2& control1, const Vec2& control2,
                                    const Vec2& destination, int segments) {
  return pointsAlong(segments, [&](int i) {
    float t = float(i) / float(segments), s = 1 - t;
    return origin * (s * s * s) + control1 * (3 * s * s * t) + control2 * (3 * s * t * t) + destination * (t * t * t);
  });
}

std::vector<Vec2> cardinalSplinePoints(const PointArray* points, float tension, int segments) {
  if (!points || !points->count()) return {};
  float step = 1 / float(points->count());
  return pointsAlong(segments, [&](int i) {
    float time = float(i) / float(segments);
    // With 4 points and 8 segments, step is 0.25, and i = 3 gives time 0.375, from 1 and local
    // 0.5. At the end the division would give 4, one past the last point, so the last point is
    // taken with local 1.
    int from = i == segments ? int(points->count()) - 1 : toInt(time / step);
    float local = i == segments ? 1 : (time - step * float(from)) / step;
    auto point = [&](int index) { return points->getControlPointAtIndex(index); };
    // Neighbours are asked for without a check here, with indices from -1 to count + 1.
    return cardinalSplineAt(point(from - 1), point(from), point(from + 1), point(from + 2), tension, local);
  });
}

}  // namespace engine
