/*
 * Copies plain arrays into Mat4, Vec3 or Vec4, computes there and copies the numbers out. Because
 * the inputs are copied before out is written, they may overlap with it. The caller must supply
 * arrays of full length, as no length is checked.
 */
#include "engine/foundation/math/MathUtil.h"

#include <algorithm>
#include <array>

#include "engine/foundation/math/Mat4.h"

namespace engine::MathUtil {

void multiplyMatrix(const float* matrix, float scalar, float* out) {
  std::ranges::transform(Mat4(matrix).m, out, [scalar](float element) { return element * scalar; });
}

void multiplyMatrix(const float* a, const float* b, float* out) { std::ranges::copy((Mat4(a) * Mat4(b)).m, out); }

void transposeMatrix(const float* matrix, float* out) {
  Mat4 transposed(matrix);
  transposed.transpose();
  std::ranges::copy(transposed.m, out);
}

// w enters the sums, but the fourth result is dropped, so a fourth slot in out keeps its old
// value.
void transformVec4(const float* matrix, float x, float y, float z, float w, float* out) {
  Vec3 result;
  Mat4(matrix).transformVector(x, y, z, w, &result);
  std::ranges::copy(std::array{result.x, result.y, result.z}, out);
}

void transformVec4(const float* matrix, const float* vector, float* out) {
  Vec4 result(vector[0], vector[1], vector[2], vector[3]);
  Mat4(matrix).transformVector(&result);
  std::ranges::copy(std::array{result.x, result.y, result.z, result.w}, out);
}

void crossVec3(const float* a, const float* b, float* out) {
  Vec3 result(a[0], a[1], a[2]);
  result.cross({b[0], b[1], b[2]});
  std::ranges::copy(std::array{result.x, result.y, result.z}, out);
}

}  // namespace engine::MathUtil
