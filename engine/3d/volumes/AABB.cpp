/*
 * Grows, moves and tests a box along the axes. All growth goes through enclose, which knows that
 * an empty box has no place: updateMinMax hands it every point as a box without size, and
 * transform builds the new box from the moved corners in the same way.
 */
#include "engine/3d/volumes/AABB.h"

#include <algorithm>

#include "engine/foundation/math/Mat4.h"

namespace engine {

// ---- Questions ----

void AABB::getCorners(Vec3* corners) const {
  const Vec3 all[] = {{_min.x, _max.y, _max.z}, {_min.x, _min.y, _max.z}, {_max.x, _min.y, _max.z},
                      {_max.x, _max.y, _max.z}, {_max.x, _max.y, _min.z}, {_max.x, _min.y, _min.z},
                      {_min.x, _min.y, _min.z}, {_min.x, _max.y, _min.z}};
  std::ranges::copy(all, corners);
}

// An empty box contains no point, as its minimum lies above its maximum.
bool AABB::containPoint(const Vec3& point) const {
  return point.x >= _min.x && point.x <= _max.x && point.y >= _min.y && point.y <= _max.y && point.z >= _min.z &&
         point.z <= _max.z;
}

// ---- Changes ----

void AABB::enclose(const AABB& other) {
  if (other.isEmpty()) return;
  if (isEmpty()) return set(other._min, other._max);  // its own numbers are a mark, and no place
  _min = {std::min(_min.x, other._min.x), std::min(_min.y, other._min.y), std::min(_min.z, other._min.z)};
  _max = {std::max(_max.x, other._max.x), std::max(_max.y, other._max.y), std::max(_max.z, other._max.z)};
}

void AABB::updateMinMax(const Vec3* points, std::ptrdiff_t count) {
  for (std::ptrdiff_t i = 0; i < count; ++i) enclose({points[i], points[i]});
}

void AABB::transform(const Mat4& matrix) {
  if (isEmpty()) return;
  Vec3 corners[8];
  getCorners(corners);
  for (Vec3& corner : corners) matrix.transformVector(corner.x, corner.y, corner.z, 1, &corner);
  // Without this the old place would remain part of the box. The result may be larger than the
  // content needs: a square from -1 to 1, turned by 45 degrees, reaches to about 1.41.
  reset();
  updateMinMax(corners, 8);
}

}  // namespace engine
