// A box whose edges run along the axes: where a mesh or a model is. A plain value.
// A box that must turn with its model is an OBB.
#pragma once
#include <cstddef>

#include "engine/foundation/math/Vec3.h"

namespace engine {

struct Mat4;

struct AABB {
  Vec3 _min = {99999, 99999, 99999}, _max = {-99999, -99999, -99999};  // empty

  AABB() = default;
  AABB(const Vec3& min, const Vec3& max) : _min(min), _max(max) {}
  void reset() { *this = AABB(); }
  void set(const Vec3& min, const Vec3& max) { *this = AABB(min, max); }

  // ---- Questions ----
  bool isEmpty() const { return _min.x > _max.x || _min.y > _max.y || _min.z > _max.z; }
  Vec3 getCenter() const { return (_min + _max) * 0.5f; }
  // Eight: the side of high z counter-clockwise from its top left, then that of low z as it is seen from behind.
  void getCorners(Vec3* corners) const;
  bool containPoint(const Vec3& point) const;  // also on its faces

  // ---- Changes ----
  void enclose(const AABB& other);
  void updateMinMax(const Vec3* points, std::ptrdiff_t count);  // grows over them
  void transform(const Mat4& matrix);                           // to the box of its corners; an empty one stays so
};

}  // namespace engine
