// The one gate for numbers on their way into the simulation: the rigid-body library ends the process over a bad one.
//   if (!gate::admits("a velocity", gate::PLACE, velocity)) return;
// What is refused gets one line in the log. Not-a-number lies in no range.
#pragma once
#include <cfloat>
#include <span>

#include "engine/foundation/math/Vec2.h"

namespace engine::gate {

struct Range {
  float least, most;
};

constexpr float FAR = 1e9f;           // no place, size or speed lies beyond
constexpr Range PLACE = {-FAR, FAR};  // also speeds, angles and scales
constexpr Range SIZE = {0, FAR};      // also times
constexpr Range FINITE = {-FLT_MAX, FLT_MAX};
constexpr Range LIMIT = {0, INFINITY};
constexpr Range NUMBER = {-INFINITY, INFINITY};

bool admits(const char* what, Range range, float value);
bool admits(const char* what, Range range, const Vec2& value);
bool admits(const char* what, Range range, std::span<const Vec2> values);

}  // namespace engine::gate
