// A 3D vector or point, and the four-component vector that matrices and uniforms take.
#pragma once
#include <cmath>

namespace engine {

// Plain values throughout: the operators that return a vector leave their operands alone, while
// the compound ones go through add, subtract and scale.
struct Vec3 {
  float x = 0, y = 0, z = 0;
  // The constexpr constructor lets this be set up before any code runs, so initializers of other
  // globals can use it.
  static const Vec3 ZERO;

  constexpr Vec3() = default;
  constexpr Vec3(float x, float y, float z) : x(x), y(y), z(z) {}

  void set(float newX, float newY, float newZ) {
    x = newX;
    y = newY;
    z = newZ;
  }
  void add(const Vec3& v) {
    x += v.x;
    y += v.y;
    z += v.z;
  }
  void subtract(const Vec3& v) {
    x -= v.x;
    y -= v.y;
    z -= v.z;
  }
  // The difference is complete before the assignment, so out may point to a or b.
  static void subtract(const Vec3& a, const Vec3& b, Vec3* out) { *out = a - b; }
  void scale(float s) {
    x *= s;
    y *= s;
    z *= s;
  }
  void negate() {
    x = -x;
    y = -y;
    z = -z;
  }

  float dot(const Vec3& v) const { return x * v.x + y * v.y + z * v.z; }
  static float dot(const Vec3& a, const Vec3& b) { return a.dot(b); }
  // Passing this as input and output works because the static form builds the whole result before
  // it assigns. (1,0,0) cross (0,1,0) gives (0,0,1); swapped operands flip the sign.
  void cross(const Vec3& v) { cross(*this, v, this); }
  static void cross(const Vec3& a, const Vec3& b, Vec3* out) {
    *out = {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
  }
  float length() const { return std::sqrt(x * x + y * y + z * z); }
  void normalize();  // a vector too short to have a direction stays as it is
  Vec3 getNormalized() const;

  constexpr Vec3 operator+(const Vec3& v) const { return {x + v.x, y + v.y, z + v.z}; }
  constexpr Vec3 operator-(const Vec3& v) const { return {x - v.x, y - v.y, z - v.z}; }
  constexpr Vec3 operator-() const { return {-x, -y, -z}; }
  constexpr Vec3 operator*(float s) const { return {x * s, y * s, z * s}; }
  Vec3& operator+=(const Vec3& v) {
    add(v);
    return *this;
  }
  Vec3& operator-=(const Vec3& v) {
    subtract(v);
    return *this;
  }
  Vec3& operator*=(float s) {
    scale(s);
    return *this;
  }
  // Compares without a tolerance: 0 equals -0, and a vector holding a NaN does not equal even
  // itself.
  constexpr bool operator==(const Vec3&) const = default;
};

// All four components start at 0, w too, unlike the w of a Quaternion.
struct Vec4 {
  float x = 0, y = 0, z = 0, w = 0;

  constexpr Vec4() = default;
  constexpr Vec4(float x, float y, float z, float w) : x(x), y(y), z(z), w(w) {}
  void set(float newX, float newY, float newZ, float newW) {
    x = newX;
    y = newY;
    z = newZ;
    w = newW;
  }
  constexpr bool operator==(const Vec4&) const = default;
};

}  // namespace engine
