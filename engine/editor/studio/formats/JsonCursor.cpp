/*
 * Answers the same questions for both forms of JSON: a cursor with a node asks the loader's
 * record, any other asks its JSON value. A cursor with neither reads as a shared null value, so a
 * miss in a binary document also ends at the caller's default. `at` and `operator[]` give new
 * cursors into the same document.
 */
#include "engine/editor/studio/formats/JsonCursor.h"

#include <cstdlib>

#include "engine/foundation/base/numbers.h"
#include "engine/foundation/base/utils.h"

namespace studio {

// Reading 64 bits first lets a text such as "3000000000" reach `toInt` with its full value. "-7.9"
// gives -7.
int leadingInt(const char* text) { return engine::toInt(double(std::strtoll(text, nullptr, 10))); }

// ---- What it is ----

BinaryJsonNode::Type JsonCursor::type() const {
  if (node) return node->getType(loader);
  return BinaryJsonNode::Type(json().GetType());  // both number their kinds alike
}

std::string_view JsonCursor::name() const {
  if (node) return node->getName(loader);
  // Only a cursor made from a member has a key; elements and the root have an empty name.
  return key ? *kit::json::text(*key) : "";
}

const kit::json::Value& JsonCursor::json() const {
  static const kit::json::Value null;
  return value ? *value : null;
}

// ---- Its value ----

int JsonCursor::asInt(int otherwise) const {
  if (node) return leadingInt(node->getValue(loader));
  if (const auto flag = kit::json::boolean(json())) return *flag;
  return engine::toInt(kit::json::number(json()).value_or(otherwise));
}

float JsonCursor::asFloat(float otherwise) const {
  if (node) return float(engine::utils::atof(node->getValue(loader)));
  return kit::json::finiteFloat(json()).value_or(otherwise);
}

bool JsonCursor::asBool(bool otherwise) const {
  // The text "1" is true, while "true" has no leading digits, reads as 0 and is false.
  if (node) return asInt() == 1;
  return json().IsNull() ? otherwise : json().IsTrue();
}

const char* JsonCursor::asText(const char* otherwise) const {
  if (node) return node->getValue(loader);
  return json().IsString() ? json().GetString() : otherwise;
}

// ---- Members and elements ----

int JsonCursor::size() const {
  if (node) return node->getChildNum(loader);
  return int(kit::json::members(json()).size() + kit::json::items(json()).size());
}

JsonCursor JsonCursor::at(int position) const {
  // The loader is passed on so that a miss in a binary document still counts as binary, and
  // `member` goes on by position there.
  if (position < 0 || position >= size()) return JsonCursor(loader, nullptr);
  if (node) return JsonCursor(loader, node->getChildArray(loader) + position);
  if (isObject()) return JsonCursor(kit::json::members(*value)[position]);
  return kit::json::items(*value)[position];
}

JsonCursor JsonCursor::operator[](std::string_view wanted) const {
  if (node) {
    for (const BinaryJsonNode& child : std::span(node->getChildArray(loader), size()))
      if (child.getName(loader) == wanted) return JsonCursor(loader, &child);
  }
  for (const kit::json::Member& member : kit::json::members(json()))
    if (kit::json::text(member.name) == wanted) return JsonCursor(member);
  // A binary document gets here too after a miss, since its `json` is null and has no members to
  // search.
  return JsonCursor(loader, nullptr);
}

}  // namespace studio
