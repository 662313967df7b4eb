// The engine's 4 x 4 transform, as OpenGL reads it: column vectors, column by column in memory. a * b applies b first.
#pragma once
#include "engine/foundation/math/Quaternion.h"
#include "engine/foundation/math/Vec3.h"

namespace engine {

struct Mat4 {
  float m[16] = {1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1};  // row r, column c is m[4 * c + r]
  static const Mat4 IDENTITY;
  using Column = float __attribute__((vector_size(16)));  // four numbers in one step

  constexpr Mat4() = default;
  // Row by row, as one writes a matrix down.
  constexpr Mat4(float m11, float m12, float m13, float m14, float m21, float m22, float m23, float m24, float m31,
                 float m32, float m33, float m34, float m41, float m42, float m43, float m44)
      : m{m11, m21, m31, m41, m12, m22, m32, m42, m13, m23, m33, m43, m14, m24, m34, m44} {}
  explicit Mat4(const float* columns);
  void set(const Mat4& other) { *this = other; }
  void setIdentity() { *this = IDENTITY; }

  // ---- Creation ----
  static void createLookAt(const Vec3& eye, const Vec3& target, const Vec3& up, Mat4* out);
  static void createLookAt(float eyeX, float eyeY, float eyeZ, float targetX, float targetY, float targetZ, float upX,
                           float upY, float upZ, Mat4* out);
  static void createPerspective(float fieldOfViewDegrees, float aspect, float near, float far, Mat4* out);
  static void createOrthographicOffCenter(float left, float right, float bottom, float top, float near, float far,
                                          Mat4* out);
  static void createRotation(const Quaternion& rotation, Mat4* out);
  static void createRotationX(float radians, Mat4* out);
  static void createRotationY(float radians, Mat4* out);
  static void createTranslation(const Vec3& offset, Mat4* out);
  static void createTranslation(float x, float y, float z, Mat4* out);

  // ---- Products: this = this * change, so the change applies first ----
  static void multiply(const Mat4& a, const Mat4& b, Mat4* out);  // out may be a or b
  void multiply(const Mat4& other) { multiply(*this, other, this); }
  void rotate(const Quaternion& rotation);
  void rotateZ(float radians);
  void scale(const Vec3& factors);
  void translate(float x, float y, float z);
  void translate(const Vec3& offset) { translate(offset.x, offset.y, offset.z); }
  Mat4 operator*(const Mat4& other) const {
    Mat4 product;
    multiply(*this, other, &product);
    return product;
  }

  // ---- Inverse and parts ----
  void transpose();
  float determinant() const;
  bool inverse();  // false, and unchanged, when there is none
  Mat4 getInversed() const;
  bool decompose(Vec3* scale, Quaternion* rotation, Vec3* translation) const;  // each may be null
  bool getRotation(Quaternion* rotation) const { return decompose(nullptr, rotation, nullptr); }

  // ---- Transforming ----
  void transformVector(float x, float y, float z, float w, Vec3* out) const;  // w = 1: a point; w = 0: a direction
  void transformVector(const Vec3& direction, Vec3* out) const {
    transformVector(direction.x, direction.y, direction.z, 0, out);
  }
  void transformVector(Vec3* direction) const { transformVector(*direction, direction); }
  void transformVector(const Vec4& vector, Vec4* out) const;
  void transformVector(Vec4* vector) const { transformVector(*vector, vector); }

  bool operator==(const Mat4&) const = default;
};

}  // namespace engine
