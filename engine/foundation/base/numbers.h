// Floats to whole numbers. A plain cast of a float outside the target's range is undefined; these saturate and give 0
// for not-a-number.
#pragma once
#include <cmath>
#include <cstdint>
#include <limits>

namespace engine {

template <class Integer>
constexpr Integer saturate(double value) {
  if (!(value == value)) return 0;
  if (value <= double(std::numeric_limits<Integer>::min())) return std::numeric_limits<Integer>::min();
  if (value >= double(std::numeric_limits<Integer>::max())) return std::numeric_limits<Integer>::max();
  return Integer(value);
}
constexpr int toInt(double value) { return saturate<int>(value); }
constexpr unsigned toUint(double value) { return saturate<unsigned>(value); }
constexpr std::uint8_t toByte(double value) { return std::uint8_t(toInt(value)); }

}  // namespace engine
