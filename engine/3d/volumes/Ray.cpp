#include "engine/3d/volumes/Ray.h"

#include "engine/foundation/math/Mat4.h"

namespace engine {

void Ray::transform(const Mat4& matrix) {
  matrix.transformVector(_origin.x, _origin.y, _origin.z, 1, &_origin);
  matrix.transformVector(&_direction);
  _direction.normalize();
}

bool Ray::intersects(const AABB& box) const {
  if (box.isEmpty()) return false;
  constexpr float Vec3::*axes[] = {&Vec3::x, &Vec3::y, &Vec3::z};
  for (int i = 0; i < 3; ++i) {  // of each pair of faces only one can be entered
    const auto axis = axes[i];
    if (_direction.*axis == 0) continue;
    const float face = _direction.*axis > 0 ? box._min.*axis : box._max.*axis;
    const float distance = (face - _origin.*axis) / _direction.*axis;
    const Vec3 point = _origin + _direction * distance;
    const auto inside = [&](float Vec3::*other) {
      return box._min.*other < point.*other && point.*other < box._max.*other;
    };
    if (distance > 0 && inside(axes[(i + 1) % 3]) && inside(axes[(i + 2) % 3])) return true;
  }
  return false;
}

bool Ray::intersects(const OBB& box) const {
  const auto& [center, x, y, z, extents] = box;
  const Mat4 frame(x.x, y.x, z.x, center.x,  //
                   x.y, y.y, z.y, center.y,  //
                   x.z, y.z, z.z, center.z,  //
                   0, 0, 0, 1);
  Ray inFrame = *this;
  inFrame.transform(frame.getInversed());
  return inFrame.intersects(AABB(-extents, extents));
}

}  // namespace engine
