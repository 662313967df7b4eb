// The control points of a spline.
#pragma once
#include <cstddef>
#include <vector>

#include "engine/foundation/base/Clonable.h"
#include "engine/foundation/base/Ref.h"
#include "engine/foundation/math/Vec2.h"

namespace engine {

class PointArray : public Ref, public Clonable {
 public:
  static PointArray* create(std::ptrdiff_t capacity);
  bool initWithCapacity(std::ptrdiff_t capacity);
  PointArray* clone() const override;
  PointArray* reverse() const;

  // Points are added and read at any index: one that is too small means the first, one that is too large the last.
  // Replacing and removing need an index that exists.
  void addControlPoint(const Vec2& point);
  void insertControlPoint(const Vec2& point, std::ptrdiff_t index);
  void replaceControlPoint(const Vec2& point, std::ptrdiff_t index);
  void removeControlPointAtIndex(std::ptrdiff_t index);
  Vec2 getControlPointAtIndex(std::ptrdiff_t index) const;  // the origin while there are none
  std::ptrdiff_t count() const { return std::ptrdiff_t(points.size()); }
  const std::vector<Vec2>& getControlPoints() const { return points; }
  void setControlPoints(std::vector<Vec2> list) { points = std::move(list); }

 private:
  std::vector<Vec2> points;
};

// The point at a local time (0 to 1) of the segment from p1 to p2, whose neighbours are p0 and p3.
Vec2 cardinalSplineAt(const Vec2& p0, const Vec2& p1, const Vec2& p2, const Vec2& p3, float tension, float time);

}  // namespace engine
