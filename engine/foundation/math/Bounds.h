// A box around points, to tell whether all of them are beside the picture without looking at each.
#pragma once
#include <algorithm>
#include <limits>

#include "engine/foundation/math/Mat4.h"

namespace engine {

struct Bounds {
  void add(const Vec3& point) {  // what is no number leaves the box as it is
    low = {std::min(low.x, point.x), std::min(low.y, point.y), std::min(low.z, point.z)};
    high = {std::max(high.x, point.x), std::max(high.y, point.y), std::max(high.z, point.z)};
  }
  bool isBeside(const Mat4& toPicture) const;  // the projection times the model-view matrix

  static constexpr float far = std::numeric_limits<float>::max();
  Vec3 low = {far, far, far}, high = {-far, -far, -far};
};

}  // namespace engine
