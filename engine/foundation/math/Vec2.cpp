/*
 * Normalizing, comparing, rotating and line crossing for 2D vectors; only normalize() changes the
 * vector it is called on.
 */
#include "engine/foundation/math/Vec2.h"

#include <limits>

#include "engine/foundation/math/normalize.h"

namespace engine {

const Vec2 Vec2::ZERO;

void Vec2::normalize() { scaleToLengthOne(x, y); }

Vec2 Vec2::getNormalized() const {
  Vec2 copy = *this;
  copy.normalize();
  return copy;
}

bool Vec2::equals(const Vec2& v) const {
  // The tolerance is absolute, so coordinates of size 1 or more must match exactly.
  constexpr float tolerance = std::numeric_limits<float>::epsilon();
  return std::fabs(x - v.x) < tolerance && std::fabs(y - v.y) < tolerance;
}

Vec2 Vec2::rotateByAngle(const Vec2& pivot, float radians) const {
  float c = std::cos(radians), s = std::sin(radians);
  float dx = x - pivot.x, dy = y - pivot.y;
  return {pivot.x + dx * c - dy * s, pivot.y + dy * c + dx * s};
}

bool Vec2::isLineIntersect(const Vec2& p1, const Vec2& p2, const Vec2& p3, const Vec2& p4, float* s, float* t) {
  if (p1 == p2 || p3 == p4) return false;
  Vec2 first = p2 - p1, second = p4 - p3, between = p1 - p3;
  // It is 0 for parallel lines, coinciding ones included; s and t then stay unwritten. Lines
  // (0,0)-(2,0) and (1,-1)-(1,1) give 4, and s = t = 0.5.
  float denominator = second.y * first.x - second.x * first.y;
  if (denominator == 0) return false;
  if (s) *s = (second.x * between.y - second.y * between.x) / denominator;
  if (t) *t = (between.y * first.x - between.x * first.y) / denominator;
  return true;
}

}  // namespace engine
