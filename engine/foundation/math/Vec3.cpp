/*
 * Brings 3D vectors to length 1 through the shared rule, in place or as a copy.
 */
#include "engine/foundation/math/Vec3.h"

#include "engine/foundation/math/normalize.h"

namespace engine {

const Vec3 Vec3::ZERO;

void Vec3::normalize() { scaleToLengthOne(x, y, z); }

Vec3 Vec3::getNormalized() const {
  Vec3 copy = *this;
  copy.normalize();
  return copy;
}

}  // namespace engine
