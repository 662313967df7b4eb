/*
 * Small helpers for numbers, version and clock, built on the C library and kit.
 */
#include "engine/foundation/base/utils.h"

#include <cstdlib>
#include <cstring>
#include <string>

#include "kit/clock.h"

namespace engine {

unsigned ccNextPOT(unsigned x) {
  --x;
  // Copies the highest set bit into all lower ones: 5 becomes 4, then 7, and the result is 8. The
  // decrement before it keeps 8 at 8.
  for (int shift = 1; shift <= 16; shift *= 2) x |= x >> shift;
  return x + 1;
}

const char* engineVersion() { return "engine 1.0"; }

double utils::gettime() { return kit::epochSeconds(); }

double utils::atof(const char* text) {
  if (!text) return 0;
  const char* point = std::strchr(text, '.');
  if (!point) return std::atof(text);
  const char* digits = point + 1;
  std::size_t count = std::strspn(digits, "0123456789");
  // A longer fraction is cut: "1.123456789e2" is read as "1.1234567e2".
  if (count <= 7) return std::atof(text);
  // Only digits of the fraction go: an exponent behind them still counts.
  return std::atof((std::string(text, digits + 7) + (digits + count)).c_str());
}

}  // namespace engine
