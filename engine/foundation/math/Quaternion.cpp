/*
 * Reads a quaternion from a matrix, brings one to length one and interpolates between two. slerp
 * computes in locals and writes last, so out may be q1 or q2.
 */
#include "engine/foundation/math/Quaternion.h"

#include <cmath>

#include "engine/foundation/math/Mat4.h"
#include "engine/foundation/math/normalize.h"

namespace engine {

const Quaternion& Quaternion::identity() {
  // Made at the first call, so start-up code in other files can use it.
  static const Quaternion none;
  return none;
}

// When an axis of the matrix is too short, out stays as it was, without notice.
void Quaternion::createFromRotationMatrix(const Mat4& matrix, Quaternion* out) { matrix.getRotation(out); }

void Quaternion::normalize() { scaleToLengthOne<1e-6f>(x, y, z, w); }

// The sine ratios of spherical interpolation come from a Newton step for the secant of the half angle and a series of
// four terms, so no trigonometric function is called.
void Quaternion::slerp(const Quaternion& q1, const Quaternion& q2, float t, Quaternion* out) {
  if (t == 0 || q1 == q2) {
    *out = q1;
    return;
  }
  if (t == 1) {
    *out = q2;
    return;
  }
  float cosTheta = q1.w * q2.w + q1.x * q2.x + q1.y * q2.y + q1.z * q2.z;
  float alpha = cosTheta >= 0 ? 1.0f : -1.0f;  // the shorter arc
  float halfY = 1 + alpha * cosTheta;

  // The arc is split in the middle: f1 weighs the midpoint, f2a or f2b the nearer end. t = 0.25
  // gives f1 = 0.5, f2a = 0.5 and f2b = 0.
  float f2b = t - 0.5f;
  float u = std::fabs(f2b);
  float f2a = u - f2b;
  f2b += u;
  u += u;
  float f1 = 1 - u;

  float halfSecant = 1.09f - (0.476537f - 0.0903321f * halfY) * halfY;
  // The step settles where halfY times the square is 0.5: for equal directions halfY is 2 and the
  // value 0.5.
  halfSecant *= 1.5f - halfY * halfSecant * halfSecant;
  float versHalfTheta = 1 - halfY * halfSecant;

  auto ratio = [v = versHalfTheta](float square) {
    return 1 + v * (square - 1) *
                   (-0.333333333f +
                    v * (square - 4) *
                        (0.0333333333f + v * (square - 9) * (-0.00158730159f + v * (square - 16) * 0.0000440917108f)));
  };
  float ratio1 = ratio(f1 * f1), ratio2 = ratio(u * u);
  f1 *= ratio1 * halfSecant;
  f2a *= ratio2;
  f2b *= ratio2;
  alpha *= f1 + f2a;
  float beta = f1 + f2b;

  float w = alpha * q1.w + beta * q2.w;
  float x = alpha * q1.x + beta * q2.x;
  float y = alpha * q1.y + beta * q2.y;
  float z = alpha * q1.z + beta * q2.z;
  // One Newton step towards length one without a root: a squared length of 1.02 gives the factor
  // 0.99.
  float correction = 1.5f - 0.5f * (w * w + x * x + y * y + z * z);
  *out = {x * correction, y * correction, z * correction, w * correction};
}

}  // namespace engine
