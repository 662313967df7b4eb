/*
 * Applies flat and 4 x 4 transforms to points and rectangles, and combines, inverts and converts
 * the flat ones. Rectangles go corner by corner through the point functions and come back as the
 * upright box around the results. Translate and Rotate put the new step before t and Concat reads
 * left to right, while TransformConcat applies its right operand first.
 */
#include "engine/foundation/math/AffineTransform.h"

#include <algorithm>
#include <cmath>

namespace engine {

const AffineTransform AffineTransform::IDENTITY;

// ---- Points and rectangles ----

Vec2 PointApplyAffineTransform(const Vec2& point, const AffineTransform& t) {
  double x = point.x, y = point.y;  // rounded only once, in the end
  return {float(t.a * x + t.c * y + t.tx), float(t.b * x + t.d * y + t.ty)};
}

// The resulting w is dropped, not divided by, so a matrix with perspective gives the undivided x
// and y.
Vec2 PointApplyTransform(const Vec2& point, const Mat4& transform) {
  Vec3 moved;
  transform.transformVector(point.x, point.y, 0, 1, &moved);
  return {moved.x, moved.y};
}

template <class Apply>
static Rect boxAround(const Rect& rect, Apply apply) {
  Vec2 corners[] = {apply({rect.getMinX(), rect.getMinY()}), apply({rect.getMaxX(), rect.getMinY()}),
                    apply({rect.getMinX(), rect.getMaxY()}), apply({rect.getMaxX(), rect.getMaxY()})};
  // Starting from a real corner, not from zero, keeps the origin out of the box. The unit square
  // turned by 90 degrees gives (-1, 0, 1, 1).
  Vec2 low = corners[0], high = corners[0];
  for (const Vec2& corner : corners) {
    low = {std::min(low.x, corner.x), std::min(low.y, corner.y)};
    high = {std::max(high.x, corner.x), std::max(high.y, corner.y)};
  }
  return {low.x, low.y, high.x - low.x, high.y - low.y};
}

Rect RectApplyAffineTransform(const Rect& rect, const AffineTransform& t) {
  return boxAround(rect, [&t](const Vec2& corner) { return PointApplyAffineTransform(corner, t); });
}

Rect RectApplyTransform(const Rect& rect, const Mat4& transform) {
  return boxAround(rect, [&transform](const Vec2& corner) { return PointApplyTransform(corner, transform); });
}

// ---- Products and inverse ----

AffineTransform AffineTransformTranslate(const AffineTransform& t, float tx, float ty) {
  // The offset passes through t's linear part: with a scale of 2, a move by 3 adds 6 to tx.
  return {t.a, t.b, t.c, t.d, t.tx + t.a * tx + t.c * ty, t.ty + t.b * tx + t.d * ty};
}

AffineTransform AffineTransformRotate(const AffineTransform& t, float radians) {
  float s = std::sin(radians), c = std::cos(radians);
  return {c * t.a + s * t.c, c * t.b + s * t.d, c * t.c - s * t.a, c * t.d - s * t.b, t.tx, t.ty};
}

AffineTransform AffineTransformConcat(const AffineTransform& first, const AffineTransform& second) {
  const AffineTransform &f = first, &s = second;
  return {f.a * s.a + f.b * s.c, f.a * s.b + f.b * s.d,          f.c * s.a + f.d * s.c,
          f.c * s.b + f.d * s.d, f.tx * s.a + f.ty * s.c + s.tx, f.tx * s.b + f.ty * s.d + s.ty};
}

AffineTransform AffineTransformInvert(const AffineTransform& t) {
  // With a = d = 2 and tx = 6, k is 1/4 and the inverse has a = 0.5 and tx = -3, so x = 1 goes to
  // 8 and back to 1.
  float k = 1 / (t.a * t.d - t.b * t.c);
  return {t.d * k, -t.b * k, -t.c * k, t.a * k, k * (t.c * t.ty - t.d * t.tx), k * (t.b * t.tx - t.a * t.ty)};
}

Mat4 TransformConcat(const Mat4& a, const Mat4& b) { return a * b; }

// ---- Conversions ----

void AffineTransformToMat4(const AffineTransform& t, Mat4* out) {
  *out = Mat4(t.a, t.c, 0, t.tx, t.b, t.d, 0, t.ty, 0, 0, 1, 0, 0, 0, 0, 1);
}

// Keeps what x and y do to x and y, and the offset; depth and the bottom row are lost.
void Mat4ToAffineTransform(const Mat4& matrix, AffineTransform* out) {
  const float* m = matrix.m;
  *out = {m[0], m[1], m[4], m[5], m[12], m[13]};
}

}  // namespace engine
