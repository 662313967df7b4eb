#include "engine/foundation/text/geometryText.h"

#include <optional>
#include <string_view>

#include "engine/foundation/base/utils.h"

namespace engine {

using Pair = std::optional<Vec2>;

static float toFloat(std::string_view number) { return float(utils::atof(std::string(number).c_str())); }

// "{a,b}", whatever stands around it: exactly two pieces, neither empty, no braces inside.
static Pair readPair(std::string_view text) {
  auto open = text.find('{'), close = text.find('}');
  if (open == text.npos || close == text.npos || close < open) return std::nullopt;
  std::string_view content = text.substr(open + 1, close - open - 1);
  auto comma = content.find(',');
  if (content.find('{') != content.npos || comma == content.npos || content.find(',', comma + 1) != content.npos)
    return std::nullopt;
  if (comma == 0 || comma + 1 == content.size()) return std::nullopt;
  return Vec2(toFloat(content.substr(0, comma)), toFloat(content.substr(comma + 1)));
}

Vec2 pointFromText(const std::string& text) { return readPair(text).value_or(Vec2::ZERO); }

Size sizeFromText(const std::string& text) {
  Vec2 pair = pointFromText(text);
  return {pair.x, pair.y};
}

Rect rectFromText(const std::string& text) {
  std::size_t open = text.find('{'), close = 0;
  for (int braces = 0; braces < 3 && close != text.npos; ++braces) close = text.find('}', close + (braces > 0));
  if (open == text.npos || close == text.npos || close < open) return Rect::ZERO;
  std::string_view content = std::string_view(text).substr(open + 1, close - open - 1);
  std::size_t comma = content.find(',', content.find('}'));  // the one between origin and size
  if (comma == content.npos) return Rect::ZERO;
  Pair origin = readPair(content.substr(0, comma)), size = readPair(content.substr(comma + 1));
  return origin && size ? Rect(*origin, {size->x, size->y}) : Rect::ZERO;
}

}  // namespace engine
