// Half a line, for picking: make it of two points that Camera::unproject gives, and ask which boxes it enters.
// A plain value. It does not hit a box that it starts in, nor one that it only grazes.
#pragma once
#include "engine/3d/volumes/OBB.h"

namespace engine {

struct Ray {
  Vec3 _origin;
  Vec3 _direction = {0, 0, 1};  // of any length

  Ray() = default;
  Ray(const Vec3& origin, const Vec3& direction) : _origin(origin), _direction(direction) {}
  void set(const Vec3& origin, const Vec3& direction) { *this = Ray(origin, direction); }
  void transform(const Mat4& matrix);  // and gives the direction the length 1

  bool intersects(const AABB& box) const;
  bool intersects(const OBB& box) const;
};

}  // namespace engine
