#include "engine/foundation/math/Bounds.h"

namespace engine {

// The picture is where x and y lie between -w and w. The box is beside it when even its best corner misses one of the
// four sides.
bool Bounds::isBeside(const Mat4& toPicture) const {
  const float* m = toPicture.m;
  for (int axis : {0, 1})
    for (float side : {-1.f, 1.f}) {
      const auto best = [&](int column, float from, float to) {
        const float weight = m[column + 3] + side * m[column + axis];
        return weight * (weight > 0 ? to : from);
      };
      if (best(0, low.x, high.x) + best(4, low.y, high.y) + best(8, low.z, high.z) + best(12, 1, 1) < 0) return true;
    }
  return false;
}

}  // namespace engine
