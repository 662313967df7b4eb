/*
 * Compares, tests and merges rectangles by their edges, which are worked out from origin and size.
 * Negative sizes are not put in order, so such a rectangle contains no point.
 */
#include "engine/foundation/math/Geometry.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace engine {

const Size Size::ZERO;
const Rect Rect::ZERO;

bool Size::equals(const Size& other) const {
  // Absolute, not relative: from 1 upwards neighbouring floats are at least this far apart, so
  // there equal values alone pass.
  constexpr float tolerance = std::numeric_limits<float>::epsilon();
  return std::fabs(width - other.width) < tolerance && std::fabs(height - other.height) < tolerance;
}

bool Rect::equals(const Rect& other) const { return origin.equals(other.origin) && size.equals(other.size); }

bool Rect::containsPoint(const Vec2& point) const {
  return point.x >= getMinX() && point.x <= getMaxX() && point.y >= getMinY() && point.y <= getMaxY();
}

bool Rect::intersectsRect(const Rect& other) const {
  return !(getMaxX() < other.getMinX() || other.getMaxX() < getMinX() || getMaxY() < other.getMinY() ||
           other.getMaxY() < getMinY());
}

void Rect::merge(const Rect& other) {
  // The edges are read before setRect overwrites them. (0, 0, 10, 10) and (5, -5, 10, 10) give (0,
  // -5, 15, 15).
  float left = std::min(getMinX(), other.getMinX()), bottom = std::min(getMinY(), other.getMinY());
  float right = std::max(getMaxX(), other.getMaxX()), top = std::max(getMaxY(), other.getMaxY());
  setRect(left, bottom, right - left, top - bottom);
}

}  // namespace engine
