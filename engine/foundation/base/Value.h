// The engine's variant: a number, a text, or a list or map of values. Property lists, configuration, tile-map
// properties and script tables travel as values. It owns what it holds and copies it deeply.
#pragma once
#include <memory>
#include <string>
#include <unordered_map>
#include <variant>
#include <vector>

namespace engine {

class Value;
using ValueVector = std::vector<Value>;
using ValueMap = std::unordered_map<std::string, Value>;
using ValueMapIntKey = std::unordered_map<int, Value>;

class Value {
 public:
  enum class Type { NONE, BYTE, INTEGER, FLOAT, DOUBLE, BOOLEAN, STRING, VECTOR, MAP, INT_KEY_MAP };
  static const Value Null;

  Value() = default;
  explicit Value(unsigned char value) : payload(value) {}
  explicit Value(int value) : payload(value) {}
  explicit Value(float value) : payload(value) {}
  explicit Value(double value) : payload(value) {}
  explicit Value(bool value) : payload(value) {}
  explicit Value(const char* text) : payload(std::string(text ? text : "")) {}
  explicit Value(std::string text) : payload(std::move(text)) {}
  explicit Value(ValueVector list);
  explicit Value(ValueMap map);
  explicit Value(ValueMapIntKey map);
  Value(const Value& other);
  Value(Value&& other) noexcept;
  ~Value();
  Value& operator=(const Value& other);
  Value& operator=(Value&& other) noexcept;
  template <class T>
  Value& operator=(T&& value) requires std::is_constructible_v<Value, T> {
    return *this = Value(std::forward<T>(value));
  }

  Type getType() const { return Type(payload.index()); }
  bool isNull() const { return getType() == Type::NONE; }

  unsigned char asByte() const;
  int asInt() const;
  float asFloat() const;
  double asDouble() const;
  bool asBool() const;
  std::string asString() const;

  // Expects the value to hold that type; ask getType() first.
  ValueVector& asValueVector() { return *std::get<7>(payload); }
  const ValueVector& asValueVector() const { return *std::get<7>(payload); }
  ValueMap& asValueMap() { return *std::get<8>(payload); }
  const ValueMap& asValueMap() const { return *std::get<8>(payload); }
  ValueMapIntKey& asIntKeyMap() { return *std::get<9>(payload); }
  const ValueMapIntKey& asIntKeyMap() const { return *std::get<9>(payload); }

  // For files, which may hold anything: a value of another type reads as an empty list or map.
  const ValueVector& listOrEmpty() const;
  const ValueMap& mapOrEmpty() const;

  void clear() { payload = std::monostate(); }
  void reset(Type type);  // an empty value of that type, unless it has the type already

  std::string getDescription() const;

 private:
  // In the order of Type.
  std::variant<std::monostate, unsigned char, int, float, double, bool, std::string, std::unique_ptr<ValueVector>,
               std::unique_ptr<ValueMap>, std::unique_ptr<ValueMapIntKey>>
      payload;
};

extern const ValueVector ValueVectorNull;
extern const ValueMap ValueMapNull;
extern const ValueMapIntKey ValueMapIntKeyNull;

// What a map holds under a key; Value::Null when the key is absent. The key is converted in here: if the caller made
// a string of it, compilers would warn that the result might be part of that.
const Value& valueOf(const auto& map, const auto& key) {
  auto found = map.find(key);
  return found == map.end() ? Value::Null : found->second;
}

}  // namespace engine
