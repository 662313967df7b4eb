// A 2D vector or point: positions, offsets, anchor points, touch locations.
#pragma once
#include <cmath>

namespace engine {

struct Vec2 {
  float x = 0, y = 0;
  static const Vec2 ZERO;

  constexpr Vec2() = default;
  constexpr Vec2(float x, float y) : x(x), y(y) {}

  void set(float newX, float newY) {
    x = newX;
    y = newY;
  }
  void add(const Vec2& v) {
    x += v.x;
    y += v.y;
  }
  void subtract(const Vec2& v) {
    x -= v.x;
    y -= v.y;
  }
  void scale(float s) {
    x *= s;
    y *= s;
  }
  void negate() {
    x = -x;
    y = -y;
  }

  float dot(const Vec2& v) const { return x * v.x + y * v.y; }
  float length() const { return std::sqrt(x * x + y * y); }
  void normalize();  // a vector too short to have a direction stays as it is
  Vec2 getNormalized() const;
  Vec2 getPerp() const { return {-y, x}; }
  bool equals(const Vec2& v) const;                            // within the float epsilon
  Vec2 rotateByAngle(const Vec2& pivot, float radians) const;  // counter-clockwise

  // Whether the lines p1-p2 and p3-p4 meet; s and t tell where on each (0 at its first point, 1 at its second).
  static bool isLineIntersect(const Vec2& p1, const Vec2& p2, const Vec2& p3, const Vec2& p4, float* s = nullptr,
                              float* t = nullptr);

  constexpr Vec2 operator+(const Vec2& v) const { return {x + v.x, y + v.y}; }
  constexpr Vec2 operator-(const Vec2& v) const { return {x - v.x, y - v.y}; }
  constexpr Vec2 operator-() const { return {-x, -y}; }
  constexpr Vec2 operator*(float s) const { return {x * s, y * s}; }
  constexpr Vec2 operator/(float s) const { return {x / s, y / s}; }
  Vec2& operator+=(const Vec2& v) {
    add(v);
    return *this;
  }
  Vec2& operator-=(const Vec2& v) {
    subtract(v);
    return *this;
  }
  Vec2& operator*=(float s) {
    scale(s);
    return *this;
  }
  constexpr bool operator==(const Vec2&) const = default;
};

}  // namespace engine
