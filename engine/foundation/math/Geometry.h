// Sizes and rectangles.
#pragma once
#include "engine/foundation/math/Vec2.h"

namespace engine {

// Plain values for extent and position, with a rectangle stored as a corner and a size. The far
// edges and the middle are computed from these on request, so moving the origin moves the whole
// rectangle. Two kinds of comparison exist: equals allows a tiny difference, while == allows none.
// Neither type checks for negative sizes.
struct Size {
  float width = 0, height = 0;
  static const Size ZERO;

  constexpr Size() = default;
  constexpr Size(float width, float height) : width(width), height(height) {}
  void setSize(float newWidth, float newHeight) {
    width = newWidth;
    height = newHeight;
  }
  bool equals(const Size& other) const;  // within the float epsilon

  constexpr Size operator+(const Size& s) const { return {width + s.width, height + s.height}; }
  constexpr Size operator-(const Size& s) const { return {width - s.width, height - s.height}; }
  constexpr Size operator*(float s) const { return {width * s, height * s}; }
  constexpr Size operator/(float s) const { return {width / s, height / s}; }
  constexpr bool operator==(const Size&) const = default;
};

struct Rect {
  Vec2 origin;  // the lower left corner
  Size size;
  static const Rect ZERO;

  constexpr Rect() = default;
  constexpr Rect(float x, float y, float width, float height) : origin(x, y), size(width, height) {}
  constexpr Rect(const Vec2& origin, const Size& size) : origin(origin), size(size) {}
  void setRect(float x, float y, float width, float height) { *this = Rect(x, y, width, height); }
  bool equals(const Rect& other) const;  // within the float epsilon

  float getMinX() const { return origin.x; }
  float getMidX() const { return origin.x + size.width / 2; }
  float getMaxX() const { return origin.x + size.width; }
  float getMinY() const { return origin.y; }
  float getMidY() const { return origin.y + size.height / 2; }
  float getMaxY() const { return origin.y + size.height; }

  // Edges count as inside.
  bool containsPoint(const Vec2& point) const;
  // Rectangles that merely touch do intersect: (0, 0, 10, 10) and (10, 0, 5, 5) share the edge x =
  // 10.
  bool intersectsRect(const Rect& other) const;
  // An empty rectangle still counts as a point, so merging into one at (0, 0) takes in that corner
  // as well. To box several rectangles, start from the first of them.
  void merge(const Rect& other);  // grows to hold both

  constexpr bool operator==(const Rect&) const = default;
};

}  // namespace engine
