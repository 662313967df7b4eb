// A value of a skeleton file, for the readers: each getter answers what it promises, or throws a Refusal that tells
// where the value stands. Loading catches it, so that posing has nothing left to check.
//   const float x = bone["x"].number(0);   // 0 when it is missing or null
#pragma once
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "kit/json.h"
#include "kit/skeleton/values.h"

namespace kit::skeleton {

struct Refusal {
  std::string reason;
};
Refusal laterGeneration(std::string_view version = {});
std::string quoted(std::string_view name);

class Field {
 public:
  explicit Field(const json::Value& root) : root(&root), value(&root) {}

  bool exists() const { return !value->IsNull(); }
  bool isList() const { return value->IsArray(); }
  std::string_view name() const { return key; }  // of a member
  [[noreturn]] void refuse(const std::string& reason) const;

  // ---- Inside it: a missing object or list is empty ----
  Field operator[](std::string_view member) const;
  std::vector<Field> members() const;
  std::vector<Field> items() const;
  const Field& required() const;

  // ---- Plain values: required, unless there is a usual one ----
  bool flag(bool usual) const;
  int integer(std::optional<int> usual = {}) const;
  int index(std::size_t count) const;  // from 0 to below the count
  float number(std::optional<float> usual = {}, float factor = 1) const;
  std::vector<float> numbers(float factor = 1) const;
  Point point(float usual, float factor = 1) const;  // its members x and y
  std::string_view text(std::optional<std::string_view> usual = {}) const;
  Color color() const;

 private:
  Field child(const json::Value& inside, std::string_view name = {}) const;
  std::string path() const;  // "bones[2].x"; empty for the root
  template <class T>
  T checked(std::optional<T> read, std::optional<T> usual, const char* kind) const;

  const json::Value* root;
  const json::Value* above = nullptr;  // the object or list that it was looked for in
  const json::Value* value;
  std::string_view key;
};

// Things of one kind by name. Of two with one name the first counts.
template <class T>
struct Names {
  const T& find(std::string_view name, const Field& asking) const {
    const auto found = all.find(name);
    if (found == all.end()) asking.refuse("names no " + std::string(kind) + ": " + quoted(name));
    return found->second;
  }
  const T& byText(const Field& field) const { return find(field.text(), field); }
  const T& byKey(const Field& member) const { return find(member.name(), member); }

  const char* kind;
  std::map<std::string_view, T> all = {};
};

}  // namespace kit::skeleton
