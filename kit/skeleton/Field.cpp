/*
 * Wraps nodes of a parsed JSON tree in light handles and turns them into checked values, or throws
 * a Refusal with the path of the value. Looking for a member that is missing is no error yet: that
 * is decided when a getter reads it, by whether the caller gave a usual value. The handles only
 * point into the tree, so the tree must outlive them.
 */
#include "kit/skeleton/Field.h"

#include <charconv>
#include <cstdint>

namespace kit::skeleton {

namespace {

std::string inBrackets(std::ptrdiff_t place) { return '[' + std::to_string(place) + ']'; }

// Searches depth first and compares addresses, so an equal value elsewhere is not taken for the
// wanted one. The third item of the root's "bones" gives ".bones[2]".
std::optional<std::string> wayTo(const json::Value& from, const json::Value* wanted) {
  if (&from == wanted) return "";
  for (const json::Member& member : json::members(from))
    if (const auto rest = wayTo(member.value, wanted)) return '.' + std::string(*json::text(member.name)) + *rest;
  for (const json::Value& item : json::items(from))
    if (const auto rest = wayTo(item, wanted)) return inBrackets(&item - from.Begin()) + *rest;
  return std::nullopt;
}

}  // namespace

Refusal laterGeneration(std::string_view version) {
  const std::string known = version.empty() ? "" : " (" + std::string(version) + ")";
  return {"it is of a later generation" + known + "; exports of 2.x are read"};
}

std::string quoted(std::string_view name) { return '"' + std::string(name) + '"'; }

void Field::refuse(const std::string& reason) const {
  const std::string place = path();
  throw Refusal{(place.empty() ? "it" : place) + " " + reason};
}

// Searched for, since few fields are ever asked: a text in each would copy a long name for every number below it.
std::string Field::path() const {
  if (!above) return "";
  // The index in a list is not stored but follows from the address, since the items lie in one
  // array.
  const std::string step = above->IsArray() ? inBrackets(value - above->Begin()) : '.' + std::string(key);
  const std::string way = wayTo(*root, above).value_or("") + step;
  // Drops only a leading dot: ".bones[2].x" becomes "bones[2].x", while "[0]" stays whole.
  return way.substr(way.starts_with('.'));
}

// ---- Inside it ----

Field Field::child(const json::Value& inside, std::string_view name) const {
  Field field(*root);
  field.above = value;
  field.value = &inside;
  field.key = name;
  return field;
}

// A missing object passes, so lookups can be chained, but a value of another type is refused.
Field Field::operator[](std::string_view member) const {
  if (exists() && !value->IsObject()) refuse("is no JSON object");
  return child(json::member(*value, member), member);
}

std::vector<Field> Field::members() const {
  if (exists() && !value->IsObject()) refuse("is no JSON object");
  std::vector<Field> fields;
  for (const json::Member& member : json::members(*value))
    fields.push_back(child(member.value, *json::text(member.name)));
  return fields;
}

std::vector<Field> Field::items() const {
  if (exists() && !isList()) refuse("is no list");
  std::vector<Field> fields;
  for (const json::Value& item : json::items(*value)) fields.push_back(child(item));
  return fields;
}

const Field& Field::required() const {
  if (!exists()) refuse("is missing");
  return *this;
}

// ---- Plain values ----

template <class T>
T Field::checked(std::optional<T> read, std::optional<T> usual, const char* kind) const {
  // The order matters: a value of the wrong type is refused even when there is a usual one, which
  // stands in only for a missing or null value.
  if (read) return *read;
  if (usual && !exists()) return *usual;
  required().refuse(std::string("is no ") + kind);
}

bool Field::flag(bool usual) const { return checked<bool>(json::boolean(*value), usual, "boolean"); }

int Field::integer(std::optional<int> usual) const { return checked(json::integer(*value), usual, "whole number"); }

int Field::index(std::size_t count) const {
  const int number = integer();
  if (number < 0 || std::size_t(number) >= count) refuse("is out of range");
  return number;
}

// The factor applies to the usual value too: 32 at a scale of 0.5 gives 16. The product is checked
// again because it can overflow a float.
float Field::number(std::optional<float> usual, float factor) const {
  const float scaled = checked(json::finiteFloat(*value), usual, "finite number") * factor;
  if (!std::isfinite(scaled)) refuse("is no finite number at this scale");
  return scaled;
}

std::vector<float> Field::numbers(float factor) const {
  std::vector<float> all;
  for (const Field& item : items()) all.push_back(item.number({}, factor));
  return all;
}

Point Field::point(float usual, float factor) const {
  return {(*this)["x"].number(usual, factor), (*this)["y"].number(usual, factor)};
}

std::string_view Field::text(std::optional<std::string_view> usual) const {
  return checked(json::text(*value), usual, "text");
}

// Missing means opaque white. The parser stops at the first character that is no digit, so its end
// must be the end of the text. "ff800040" gives about 1, 0.5, 0 and 0.25.
Color Field::color() const {
  const std::string_view digits = text("ffffffff");
  std::uint32_t bits = 0;
  if (digits.size() != 8 || std::from_chars(digits.begin(), digits.end(), bits, 16).ptr != digits.end())
    refuse("is no colour of eight hexadecimal digits");
  const auto level = [bits](int shift) { return float(bits >> shift & 0xFF) / 255; };
  return {level(24), level(16), level(8), level(0)};
}

}  // namespace kit::skeleton
