/*
 * Reads points, sizes and rectangles from text in braces, such as {1,2} and {{1,2},{3,4}}. A
 * rectangle is cut into two pairs that go through the same reader as a point. Text of the wrong
 * shape gives zeros, not an error.
 */
#include "engine/foundation/text/geometryText.h"

#include <optional>
#include <string_view>

#include "engine/foundation/base/utils.h"

namespace engine {

using Pair = std::optional<Vec2>;

bool splitBracedPair(std::string_view text, std::vector<std::string>& pieces) {
  pieces.clear();
  auto open = text.find('{'), close = text.find('}');
  if (open == text.npos || close == text.npos || close < open) return false;
  std::string_view content = text.substr(open + 1, close - open - 1);
  auto comma = content.find(',');
  // Just one comma and no inner brace may lie between the braces.
  if (content.find('{') != content.npos || comma == content.npos || content.find(',', comma + 1) != content.npos)
    return false;
  // Both sides need text: {,5} and {5,} are refused.
  if (comma == 0 || comma + 1 == content.size()) return false;
  pieces = {std::string(content.substr(0, comma)), std::string(content.substr(comma + 1))};
  return true;
}

static Pair readPair(std::string_view text) {
  std::vector<std::string> pieces;
  if (!splitBracedPair(text, pieces)) return std::nullopt;
  return Vec2(float(utils::atof(pieces[0].c_str())), float(utils::atof(pieces[1].c_str())));
}

Vec2 pointFromText(const std::string& text) { return readPair(text).value_or(Vec2::ZERO); }

Size sizeFromText(const std::string& text) {
  Vec2 pair = pointFromText(text);
  return {pair.x, pair.y};
}

Rect rectFromText(const std::string& text) {
  std::size_t open = text.find('{'), close = 0;
  // Finds the third closing brace, the one that ends the rectangle; each search after the first
  // starts behind the previous hit.
  for (int braces = 0; braces < 3 && close != text.npos; ++braces) close = text.find('}', close + (braces > 0));
  if (open == text.npos || close == text.npos || close < open) return Rect::ZERO;
  std::string_view content = std::string_view(text).substr(open + 1, close - open - 1);
  // In {1,2},{3,4} the first closing brace is at 4, so this finds the comma at 5 and not the one
  // at 2.
  std::size_t comma = content.find(',', content.find('}'));  // the one between origin and size
  if (comma == content.npos) return Rect::ZERO;
  Pair origin = readPair(content.substr(0, comma)), size = readPair(content.substr(comma + 1));
  return origin && size ? Rect(*origin, {size->x, size->y}) : Rect::ZERO;
}

}  // namespace engine
