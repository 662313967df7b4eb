/*
 * Reads the text of an atlas into pages and regions. The first line after a blank one names a
 * page, a later one without a colon names a region, and those with a colon give values. The values
 * are collected as views into the caller's text and turned into numbers only after the last line;
 * a region that does not make sense throws a Refusal.
 */
#include "kit/skeleton/Atlas.h"

#include <algorithm>
#include <charconv>
#include <optional>

#include "kit/skeleton/Field.h"

namespace kit::skeleton {

namespace {

std::string_view trimmed(std::string_view text) {
  constexpr std::string_view blanks = " \t\r";
  // Text of blanks alone is removed whole here; below, npos + 1 is 0, so the result is empty.
  text.remove_prefix(std::min(text.find_first_not_of(blanks), text.size()));
  return text.substr(0, text.find_last_not_of(blanks) + 1);
}

std::string_view takeUpTo(char separator, std::string_view& text) {
  const std::string_view taken = text.substr(0, text.find(separator));
  // Drops the separator too. Without one the whole text is taken, and the min keeps the step
  // inside it.
  text.remove_prefix(std::min(taken.size() + 1, text.size()));
  return trimmed(taken);
}

struct Entry {  // a region as it stands in the text
  [[noreturn]] void refuse(std::string_view key, const char* reason) const {
    throw Refusal{"region " + quoted(name) + ": " + quoted(key) + " " + reason};
  }

  Point pair(std::string_view key, std::optional<Point> usual = {}) const {
    const auto found = values.find(key);
    if (found == values.end() && !usual) refuse(key, "is missing");
    if (found == values.end()) return *usual;
    std::string_view rest = found->second;
    const auto whole = [&](std::string_view text) {
      int number = 0;
      const auto [end, error] = std::from_chars(text.begin(), text.end(), number);
      // The number has to fill its text: "12px" is refused, and so is "1, 2, 3", whose rest "2, 3"
      // stops at the comma.
      if (error != std::errc() || end != text.end()) refuse(key, "is no pair of whole numbers");
      return float(number);
    };
    const float x = whole(takeUpTo(',', rest));
    return {x, whole(trimmed(rest))};
  }

  Atlas::Region region() const {
    const auto rotate = values.find("rotate");
    const bool turned = rotate != values.end() && rotate->second != "false";
    if (turned && rotate->second != "true") refuse("rotate", "is neither true nor false");
    const Point size = pair("size"), uncut = pair("orig", size);
    if (std::min({size.x, size.y, uncut.x, uncut.y}) < 0) refuse("size", "is negative");
    // An uncut side of 0 falls back to the packed one, or to 1 when that is 0 too, so no side
    // comes out as 0.
    const auto side = [](float given, float packed) { return given ? given : std::max(packed, 1.f); };
    return {page, turned, pair("xy"), size, {side(uncut.x, size.x), side(uncut.y, size.y)}, pair("offset", Point{})};
  }

  std::string_view name;
  int page;
  std::map<std::string_view, std::string_view> values = {};
};

}  // namespace

Atlas::Atlas(std::string_view text) {
  if (text.starts_with("\xEF\xBB\xBF")) text.remove_prefix(3);  // a byte order mark
  std::vector<Entry> entries;
  enum { BETWEEN_PAGES, IN_HEAD, IN_REGION } place = BETWEEN_PAGES;
  while (!text.empty()) {
    std::string_view line = takeUpTo('\n', text);
    if (line.empty()) {
      place = BETWEEN_PAGES;
    } else if (place == BETWEEN_PAGES) {
      pages.emplace_back(line);
      place = IN_HEAD;
    } else if (line.find(':') == line.npos) {
      // A page exists by now, since only a page's name leads out of BETWEEN_PAGES.
      entries.push_back({line, int(pages.size()) - 1});
      place = IN_REGION;
    } else {
      const std::string_view key = takeUpTo(':', line);
      if (key == "bounds") throw laterGeneration();
      // Values in a page's head are passed over, and of a repeated key the first stays.
      if (place == IN_REGION) entries.back().values.emplace(key, trimmed(line));
    }
  }
  for (const Entry& entry : entries) regions.emplace(entry.name, entry.region());
}

}  // namespace kit::skeleton
