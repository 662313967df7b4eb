// Property lists: dictionaries, arrays, texts, numbers and booleans, in XML or binary files.
// Dates and raw data count as nothing and are left out.
#pragma once
#include <cstdint>
#include <map>
#include <optional>
#include <span>
#include <string>
#include <variant>
#include <vector>

namespace kit {

struct Plist {
  using Array = std::vector<Plist>;
  using Dictionary = std::map<std::string, Plist>;
  std::variant<bool, std::int64_t, double, std::string, Array, Dictionary> value;

  // ---- The value as another kind: "42" is 42, 3 is "3", what makes no sense is 0 or empty ----
  bool toBool() const;
  std::int64_t toInteger() const;
  double toDouble() const;
  std::string toText() const;

  const Dictionary* dictionary() const { return std::get_if<Dictionary>(&value); }
  const Array* array() const { return std::get_if<Array>(&value); }
  bool operator==(const Plist&) const = default;
};

std::optional<Plist> readPlist(std::span<const std::uint8_t> bytes);
std::optional<Plist> readPlistFile(const std::string& path);
bool writePlistFile(const Plist& root, const std::string& path);  // XML, atomically

}  // namespace kit
