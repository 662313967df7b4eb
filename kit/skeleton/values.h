// The small values of skeletons. y points up, angles are degrees counter-clockwise, times are seconds.
#pragma once
#include <cmath>

namespace kit::skeleton {

struct Point {
  float x = 0, y = 0;
  Point operator+(Point other) const { return {x + other.x, y + other.y}; }
  Point operator-(Point other) const { return {x - other.x, y - other.y}; }
  Point operator*(Point other) const { return {x * other.x, y * other.y}; }
  Point operator*(float factor) const { return {x * factor, y * factor}; }
};

struct Color {
  float r = 1, g = 1, b = 1, a = 1;
};

inline constexpr float radiansPerDegree = 0.017453292f;

// Where a bone stands in its parent, or in the world; where a picture stands in its bone.
struct Placement {
  Point position;
  float rotation = 0;
  Point scale{1, 1};
  bool flipX = false, flipY = false;

  Point flip(Point point) const { return {flipX ? -point.x : point.x, flipY ? -point.y : point.y}; }
};

struct Matrix {  // scales, turns, flips and moves, in this order
  Matrix() = default;
  explicit Matrix(const Placement& placement) : origin(placement.position) {
    const float angle = placement.rotation * radiansPerDegree;
    const float cosine = std::cos(angle), sine = std::sin(angle);
    xAxis = placement.flip(Point{cosine, sine} * placement.scale.x);
    yAxis = placement.flip(Point{-sine, cosine} * placement.scale.y);
  }
  Point operator*(Point point) const { return xAxis * point.x + yAxis * point.y + origin; }

  Point xAxis{1, 0}, yAxis{0, 1}, origin;
};

struct Pull {  // how a constraint acts
  float mix = 1;
  bool bendPositive = true;
};

template <class T>
T between(T from, T to, float way) {
  return from + (to - from) * way;
}

inline float shortWay(float angle) { return std::abs(angle) <= 180 ? angle : std::remainder(angle, 360.f); }
inline float angleBetween(float from, float to, float way) { return shortWay(from + shortWay(to - from) * way); }

}  // namespace kit::skeleton
