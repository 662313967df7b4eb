// The points of circles, Bézier curves and splines, for all who draw them as lines or fans: segments + 1 points, none
// for fewer than one segment.
#pragma once
#include <vector>

#include "engine/foundation/math/Vec2.h"

namespace engine {

class PointArray;

// The last point is the first again. The angle of the first is in radians.
std::vector<Vec2> circlePoints(const Vec2& center, float radius, float angle, int segments, float scaleX = 1,
                               float scaleY = 1);
std::vector<Vec2> quadBezierPoints(const Vec2& origin, const Vec2& control, const Vec2& destination, int segments);
std::vector<Vec2> cubicBezierPoints(const Vec2& origin, const Vec2& control1, const Vec2& control2,
                                    const Vec2& destination, int segments);
std::vector<Vec2> cardinalSplinePoints(const PointArray* points, float tension, int segments);

}  // namespace engine
