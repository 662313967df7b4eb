/*
 * Keeps a list of spline control points and evaluates single spline segments. Reading outside the
 * list repeats the end points, so the first and last segments too have the four points that
 * cardinalSplineAt wants. clone and reverse return new lists and leave this one alone.
 */
#include "engine/foundation/math/PointArray.h"

#include <algorithm>

#include "engine/foundation/base/make.h"

namespace engine {

PointArray* PointArray::create(std::ptrdiff_t capacity) {
  return make<PointArray, &PointArray::initWithCapacity>(capacity);
}

bool PointArray::initWithCapacity(std::ptrdiff_t) { return true; }  // lists are short: nothing is reserved

PointArray* PointArray::clone() const {
  PointArray* copy = create(0);
  copy->points = points;
  return copy;
}

PointArray* PointArray::reverse() const {
  PointArray* copy = clone();
  std::reverse(copy->points.begin(), copy->points.end());
  return copy;
}

void PointArray::addControlPoint(const Vec2& point) { points.push_back(point); }

void PointArray::insertControlPoint(const Vec2& point, std::ptrdiff_t index) {
  // Clamped to count, not count - 1, so that a large index appends.
  points.insert(points.begin() + std::clamp(index, std::ptrdiff_t(0), count()), point);
}

void PointArray::replaceControlPoint(const Vec2& point, std::ptrdiff_t index) {
  if (index >= 0 && index < count()) points[std::size_t(index)] = point;
}

void PointArray::removeControlPointAtIndex(std::ptrdiff_t index) {
  if (index >= 0 && index < count()) points.erase(points.begin() + index);
}

Vec2 PointArray::getControlPointAtIndex(std::ptrdiff_t index) const {
  // Has to come first: without points the clamp below would get -1 as its upper limit, which is
  // undefined.
  if (points.empty()) return {};
  return points[std::size_t(std::clamp(index, std::ptrdiff_t(0), count() - 1))];
}

Vec2 cardinalSplineAt(const Vec2& p0, const Vec2& p1, const Vec2& p2, const Vec2& p3, float tension, float time) {
  float t = time, t2 = t * t, t3 = t2 * t;
  // The weights add up to 1. Halfway with tension 0 they are -0.0625, 0.5625, 0.5625 and -0.0625;
  // with tension 1, s is 0 and p0 and p3 drop out.
  float s = (1 - tension) * 0.5f;
  float b1 = s * ((2 * t2 - t3) - t);
  float b2 = s * (t2 - t3) + ((2 * t3 - 3 * t2) + 1);
  float b3 = (3 * t2 - 2 * t3) + s * ((t3 - 2 * t2) + t);
  float b4 = s * (t3 - t2);
  return p0 * b1 + p1 * b2 + p2 * b3 + p3 * b4;
}

}  // namespace engine
