// A rotation in space.
#pragma once

namespace engine {

struct Mat4;

struct Quaternion {
  float x = 0, y = 0, z = 0, w = 1;

  constexpr Quaternion() = default;
  constexpr Quaternion(float x, float y, float z, float w) : x(x), y(y), z(z), w(w) {}

  void set(const Quaternion& other) { *this = other; }
  bool isZero() const { return x == 0 && y == 0 && z == 0 && w == 0; }
  static const Quaternion& identity();
  static void createFromRotationMatrix(const Mat4& matrix, Quaternion* out);
  void normalize();  // one too short to be a rotation stays as it is

  // Between q1 (t = 0) and q2 (t = 1) along the shorter arc; an approximation without trigonometry.
  static void slerp(const Quaternion& q1, const Quaternion& q2, float t, Quaternion* out);

  constexpr bool operator==(const Quaternion&) const = default;
};

}  // namespace engine
