#include "engine/physics/gate.h"

#include <algorithm>

#include "engine/foundation/base/log.h"

namespace engine::gate {

bool admits(const char* what, Range range, float value) {
  if (value >= range.least && value <= range.most) return true;
  log("Physics: %g is refused as %s", value, what);
  return false;
}

bool admits(const char* what, Range range, const Vec2& value) {
  return admits(what, range, value.x) && admits(what, range, value.y);
}

bool admits(const char* what, Range range, std::span<const Vec2> values) {
  return std::ranges::all_of(values, [&](const Vec2& value) { return admits(what, range, value); });
}

}  // namespace engine::gate
