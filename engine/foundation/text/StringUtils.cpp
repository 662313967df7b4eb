#include "engine/foundation/text/StringUtils.h"

#include <algorithm>
#include <cstdarg>
#include <cstdio>

namespace engine::StringUtils {

std::string format(const char* format, ...) {
  constexpr int mostCharacters = 102399;
  char small[256];
  va_list arguments, again;
  va_start(arguments, format);
  va_copy(again, arguments);
  int length = std::clamp(std::vsnprintf(small, sizeof small, format, arguments), 0, mostCharacters);
  std::string text;
  if (std::size_t(length) < sizeof small) {
    text.assign(small, std::size_t(length));
  } else {
    text.resize(std::size_t(length));
    std::vsnprintf(text.data(), std::size_t(length) + 1, format, again);
  }
  va_end(again);
  va_end(arguments);
  return text;
}

}  // namespace engine::StringUtils
