// The flat transform of six numbers, and what transforms do to points and rectangles.
#pragma once
#include "engine/foundation/math/Geometry.h"
#include "engine/foundation/math/Mat4.h"

namespace engine {

struct AffineTransform {  // (x, y) -> (a x + c y + tx, b x + d y + ty)
  float a = 1, b = 0, c = 0, d = 1, tx = 0, ty = 0;
  static const AffineTransform IDENTITY;
  constexpr bool operator==(const AffineTransform&) const = default;
};

Vec2 PointApplyAffineTransform(const Vec2& point, const AffineTransform& t);
Vec2 PointApplyTransform(const Vec2& point, const Mat4& transform);
Rect RectApplyAffineTransform(const Rect& rect, const AffineTransform& t);  // the box around the turned corners
Rect RectApplyTransform(const Rect& rect, const Mat4& transform);

AffineTransform AffineTransformTranslate(const AffineTransform& t, float tx, float ty);  // the translation first
AffineTransform AffineTransformRotate(const AffineTransform& t, float radians);          // the rotation first
AffineTransform AffineTransformConcat(const AffineTransform& first, const AffineTransform& second);
AffineTransform AffineTransformInvert(const AffineTransform& t);  // expects t to have an inverse
Mat4 TransformConcat(const Mat4& a, const Mat4& b);

void AffineTransformToMat4(const AffineTransform& t, Mat4* out);
void Mat4ToAffineTransform(const Mat4& matrix, AffineTransform* out);

}  // namespace engine
