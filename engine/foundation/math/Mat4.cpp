/*
 * Builds, multiplies, inverts, takes apart and applies 4 x 4 matrices. The creators fill a whole
 * matrix through the row-by-row constructor, and member changes such as rotate and scale multiply
 * a new matrix in from the right. Determinant and inverse share the 2 x 2 minors, and decompose
 * uses the determinant to find a mirror. Multiply, inverse and the vector transforms finish their
 * results before writing them, so they can work in place.
 */
#include "engine/foundation/math/Mat4.h"

#include <algorithm>
#include <cmath>
#include <cstring>
#include <utility>

#include "engine/foundation/math/angles.h"
#include "engine/foundation/math/normalize.h"

namespace engine {

const Mat4 Mat4::IDENTITY;

// Expects 16 floats in memory order, column by column, unlike the constructor that takes 16
// numbers.
Mat4::Mat4(const float* columns) { std::copy_n(columns, 16, m); }

// ---- Creation ----

void Mat4::createLookAt(const Vec3& eye, const Vec3& target, const Vec3& up, Mat4* out) {
  // The z axis points from the target back to the eye, since the view looks along -z. From (0, 0,
  // 5) to the origin with y up, the axes stay as they are and z moves by -5, so the target lands 5
  // in front.
  Vec3 zaxis = (eye - target).getNormalized();
  Vec3 xaxis, yaxis;
  Vec3::cross(up.getNormalized(), zaxis, &xaxis);
  xaxis.normalize();
  // up need not be at right angles to the view; this second cross product gives a y axis that is.
  Vec3::cross(zaxis, xaxis, &yaxis);
  yaxis.normalize();
  *out = Mat4(xaxis.x, xaxis.y, xaxis.z, -xaxis.dot(eye),  //
              yaxis.x, yaxis.y, yaxis.z, -yaxis.dot(eye),  //
              zaxis.x, zaxis.y, zaxis.z, -zaxis.dot(eye),  //
              0, 0, 0, 1);
}

void Mat4::createLookAt(float eyeX, float eyeY, float eyeZ, float targetX, float targetY, float targetZ, float upX,
                        float upY, float upZ, Mat4* out) {
  createLookAt({eyeX, eyeY, eyeZ}, {targetX, targetY, targetZ}, {upX, upY, upZ}, out);
}

void Mat4::createPerspective(float fieldOfViewDegrees, float aspect, float near, float far, Mat4* out) {
  float theta = fieldOfViewDegrees * radiansPerDegree * 0.5f;
  // out is left untouched here, so the caller keeps whatever it held.
  if (std::fabs(std::fmod(double(theta), double(pi / 2))) < double(1e-6f)) return;  // the tangent is 0 or endless
  // With near 1 and far 3 the third row is 0, 0, -2, -3. After the division by w = -z, z = -1
  // gives -1 / 1 = -1 and z = -3 gives 3 / 3 = 1.
  float depth = 1 / (far - near);
  float factor = 1 / float(std::tan(double(theta)));
  *out = Mat4(factor * (1 / aspect), 0, 0, 0,                           //
              0, factor, 0, 0,                                          //
              0, 0, -(near + far) * depth, -2.0f * far * near * depth,  //
              0, 0, -1, 0);
}

// Maps the box to -1 to 1 on each axis: with left 0 and right 800, x = 0 gives -1 and x = 800
// gives 1. Opposite sides must differ, as their difference is a divisor.
void Mat4::createOrthographicOffCenter(float left, float right, float bottom, float top, float near, float far,
                                       Mat4* out) {
  *out = Mat4(2 / (right - left), 0, 0, (left + right) / (left - right),  //
              0, 2 / (top - bottom), 0, (top + bottom) / (bottom - top),  //
              0, 0, 2 / (near - far), (near + far) / (near - far),        //
              0, 0, 0, 1);
}

// Expects a quaternion of length one; with another length the result is no pure rotation.
void Mat4::createRotation(const Quaternion& q, Mat4* out) {
  float x2 = q.x + q.x, y2 = q.y + q.y, z2 = q.z + q.z;
  float xx = q.x * x2, yy = q.y * y2, zz = q.z * z2;
  float xy = q.x * y2, xz = q.x * z2, yz = q.y * z2;
  float wx = q.w * x2, wy = q.w * y2, wz = q.w * z2;
  *out = Mat4(1 - yy - zz, xy - wz, xz + wy, 0,  //
              xy + wz, 1 - xx - zz, yz - wx, 0,  //
              xz - wy, yz + wx, 1 - xx - yy, 0,  //
              0, 0, 0, 1);
}

void Mat4::createRotationX(float radians, Mat4* out) {
  float c = std::cos(radians), s = std::sin(radians);
  *out = Mat4(1, 0, 0, 0, 0, c, -s, 0, 0, s, c, 0, 0, 0, 0, 1);
}

void Mat4::createRotationY(float radians, Mat4* out) {
  float c = std::cos(radians), s = std::sin(radians);
  *out = Mat4(c, 0, s, 0, 0, 1, 0, 0, -s, 0, c, 0, 0, 0, 0, 1);
}

void Mat4::createTranslation(float x, float y, float z, Mat4* out) {
  *out = Mat4(1, 0, 0, x, 0, 1, 0, y, 0, 0, 1, z, 0, 0, 0, 1);
}
void Mat4::createTranslation(const Vec3& offset, Mat4* out) { createTranslation(offset.x, offset.y, offset.z, out); }

// ---- Products ----

void Mat4::multiply(const Mat4& a, const Mat4& b, Mat4* out) {
  Column columns[4], product[4];
  // Copied because m need not be aligned as the vector type demands.
  std::memcpy(columns, a.m, sizeof columns);
  for (int c = 0; c < 4; ++c) {
    const float* factors = b.m + 4 * c;
    // A column of the product is the sum of a's columns, weighted by the four numbers of b's
    // column.
    product[c] = columns[0] * factors[0] + columns[1] * factors[1] + columns[2] * factors[2] + columns[3] * factors[3];
  }
  // Written after the loop, because out may be b, which is read until then.
  std::memcpy(out->m, product, sizeof product);
}

void Mat4::rotate(const Quaternion& rotation) {
  Mat4 turn;
  createRotation(rotation, &turn);
  multiply(turn);
}

void Mat4::rotateZ(float radians) {
  float c = std::cos(radians), s = std::sin(radians);
  multiply(Mat4(c, -s, 0, 0, s, c, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1));
}

void Mat4::scale(const Vec3& factors) {
  multiply(Mat4(factors.x, 0, 0, 0, 0, factors.y, 0, 0, 0, 0, factors.z, 0, 0, 0, 0, 1));
}

void Mat4::translate(float x, float y, float z) {
  Mat4 move;
  createTranslation(x, y, z, &move);
  multiply(move);
}

// ---- Inverse and parts ----

void Mat4::transpose() {
  // Visits the cells on one side of the diagonal; visiting both would swap each pair back.
  for (int r = 0; r < 4; ++r)
    for (int c = r + 1; c < 4; ++c) std::swap(m[4 * c + r], m[4 * r + c]);
}

namespace {

// The 2 x 2 determinants of the left and the right pair of columns, from which determinant and inverse are made.
struct Minors {
  float a0, a1, a2, a3, a4, a5, b0, b1, b2, b3, b4, b5;
  explicit Minors(const float* m)
      : a0(m[0] * m[5] - m[1] * m[4]),
        a1(m[0] * m[6] - m[2] * m[4]),
        a2(m[0] * m[7] - m[3] * m[4]),
        a3(m[1] * m[6] - m[2] * m[5]),
        a4(m[1] * m[7] - m[3] * m[5]),
        a5(m[2] * m[7] - m[3] * m[6]),
        b0(m[8] * m[13] - m[9] * m[12]),
        b1(m[8] * m[14] - m[10] * m[12]),
        b2(m[8] * m[15] - m[11] * m[12]),
        b3(m[9] * m[14] - m[10] * m[13]),
        b4(m[9] * m[15] - m[11] * m[13]),
        b5(m[10] * m[15] - m[11] * m[14]) {}
  float determinant() const { return a0 * b5 - a1 * b4 + a2 * b3 + a3 * b2 - a4 * b1 + a5 * b0; }
};

}  // namespace

float Mat4::determinant() const { return Minors(m).determinant(); }

bool Mat4::inverse() {
  Minors n(m);
  float determinant = n.determinant();
  // The limit is on the determinant, which shrinks with the cube of a uniform scale: 0.01 gives
  // 0.000001.
  if (std::fabs(determinant) <= shortestDirection) return false;
  float adjugate[16] = {
      m[5] * n.b5 - m[6] * n.b4 + m[7] * n.b3,     -m[1] * n.b5 + m[2] * n.b4 - m[3] * n.b3,
      m[13] * n.a5 - m[14] * n.a4 + m[15] * n.a3,  -m[9] * n.a5 + m[10] * n.a4 - m[11] * n.a3,
      -m[4] * n.b5 + m[6] * n.b2 - m[7] * n.b1,    m[0] * n.b5 - m[2] * n.b2 + m[3] * n.b1,
      -m[12] * n.a5 + m[14] * n.a2 - m[15] * n.a1, m[8] * n.a5 - m[10] * n.a2 + m[11] * n.a1,
      m[4] * n.b4 - m[5] * n.b2 + m[7] * n.b0,     -m[0] * n.b4 + m[1] * n.b2 - m[3] * n.b0,
      m[12] * n.a4 - m[13] * n.a2 + m[15] * n.a0,  -m[8] * n.a4 + m[9] * n.a2 - m[11] * n.a0,
      -m[4] * n.b3 + m[5] * n.b1 - m[6] * n.b0,    m[0] * n.b3 - m[1] * n.b1 + m[2] * n.b0,
      -m[12] * n.a3 + m[13] * n.a1 - m[14] * n.a0, m[8] * n.a3 - m[9] * n.a1 + m[10] * n.a0,
  };
  float factor = 1 / determinant;
  for (int i = 0; i < 16; ++i) m[i] = adjugate[i] * factor;
  return true;
}

Mat4 Mat4::getInversed() const {
  Mat4 copy = *this;
  // The result is ignored: a matrix without an inverse comes back as a plain copy.
  copy.inverse();
  return copy;
}

bool Mat4::decompose(Vec3* scale, Quaternion* rotation, Vec3* translation) const {
  if (translation) *translation = {m[12], m[13], m[14]};
  if (!scale && !rotation) return true;

  Vec3 xaxis(m[0], m[1], m[2]), yaxis(m[4], m[5], m[6]), zaxis(m[8], m[9], m[10]);
  float scaleX = xaxis.length(), scaleY = yaxis.length(), scaleZ = zaxis.length();
  // The sign goes to z whichever axis was mirrored: a mirror in x comes out as scale (1, 1, -1)
  // with a half turn about y.
  if (determinant() < 0) scaleZ = -scaleZ;  // a mirror shows as one negative scale
  if (scale) *scale = {scaleX, scaleY, scaleZ};
  if (!rotation) return true;

  // Too short an axis has no usable direction. On this false, translation and scale are already
  // written, but rotation is not.
  if (scaleX < shortestDirection || scaleY < shortestDirection || std::fabs(scaleZ) < shortestDirection) return false;
  xaxis.scale(1 / scaleX);
  yaxis.scale(1 / scaleY);
  zaxis.scale(1 / scaleZ);

  // Starts from the largest of the four components, to divide by nothing small.
  auto half = [](float square) { return float(0.5 / std::sqrt(double(square))); };
  // This sum is four times w squared. A quarter turn about z gives 2, so s is about 0.354 and z
  // and w are both about 0.707. A half turn about x gives 0 and takes the next branch, where s =
  // 0.25 and x = 1.
  float trace = xaxis.x + yaxis.y + zaxis.z + 1;
  if (trace > 1e-6f) {
    float s = half(trace);
    *rotation = {(yaxis.z - zaxis.y) * s, (zaxis.x - xaxis.z) * s, (xaxis.y - yaxis.x) * s, 0.25f / s};
  } else if (xaxis.x > yaxis.y && xaxis.x > zaxis.z) {
    float s = half(1 + xaxis.x - yaxis.y - zaxis.z);
    *rotation = {0.25f / s, (yaxis.x + xaxis.y) * s, (zaxis.x + xaxis.z) * s, (yaxis.z - zaxis.y) * s};
  } else if (yaxis.y > zaxis.z) {
    float s = half(1 + yaxis.y - xaxis.x - zaxis.z);
    *rotation = {(yaxis.x + xaxis.y) * s, 0.25f / s, (zaxis.y + yaxis.z) * s, (zaxis.x - xaxis.z) * s};
  } else {
    float s = half(1 + zaxis.z - xaxis.x - yaxis.y);
    *rotation = {(zaxis.x + xaxis.z) * s, (zaxis.y + yaxis.z) * s, 0.25f / s, (xaxis.y - yaxis.x) * s};
  }
  return true;
}

// ---- Transforming ----

void Mat4::transformVector(float x, float y, float z, float w, Vec3* out) const {
  *out = {x * m[0] + y * m[4] + z * m[8] + w * m[12],  //
          x * m[1] + y * m[5] + z * m[9] + w * m[13],  //
          x * m[2] + y * m[6] + z * m[10] + w * m[14]};
}

// out may be v: the four sums are complete before it is written.
void Mat4::transformVector(const Vec4& v, Vec4* out) const {
  *out = {v.x * m[0] + v.y * m[4] + v.z * m[8] + v.w * m[12],   //
          v.x * m[1] + v.y * m[5] + v.z * m[9] + v.w * m[13],   //
          v.x * m[2] + v.y * m[6] + v.z * m[10] + v.w * m[14],  //
          v.x * m[3] + v.y * m[7] + v.z * m[11] + v.w * m[15]};
}

}  // namespace engine
