/*
 * Builds, copies, converts and prints variant values. Lists and maps sit behind unique pointers,
 * so copying has to clone them, while a move hands the pointer over and leaves the source null.
 * The conversions visit the payload and answer zero, false or an empty text for a kind they can't
 * convert, so they need no check of the type beforehand. Printing walks nested lists and maps
 * recursively and uses asString() for the rest.
 */
#include "engine/foundation/base/Value.h"

#include <cstdlib>
#include <utility>

#include "engine/foundation/base/Overloaded.h"
#include "engine/foundation/base/numbers.h"
#include "engine/foundation/base/utils.h"
#include "engine/foundation/text/StringUtils.h"

namespace engine {

// Lookups that find nothing return references to these shared constants, so the result stays valid
// after the call.
const Value Value::Null;
const ValueVector ValueVectorNull;
const ValueMap ValueMapNull;
const ValueMapIntKey ValueMapIntKeyNull;

// ---- Construction ----

Value::Value(ValueVector list) : payload(std::make_unique<ValueVector>(std::move(list))) {}
Value::Value(ValueMap map) : payload(std::make_unique<ValueMap>(std::move(map))) {}
Value::Value(ValueMapIntKey map) : payload(std::make_unique<ValueMapIntKey>(std::move(map))) {}
Value::~Value() = default;

Value::Value(const Value& other) {
  std::visit(
      [this](const auto& held) {
        // Only the unique pointers can be dereferenced, so this branch takes lists and maps.
        // Cloning the container runs this constructor again for each element and so copies the
        // whole tree.
        if constexpr (requires { *held; })
          payload = std::make_unique<std::decay_t<decltype(*held)>>(*held);
        else
          payload = held;
      },
      other.payload);
}

// A plain move would leave a null pointer under the old type, and asValueVector() on the source
// would then dereference it. The exchange makes the source NONE instead.
Value::Value(Value&& other) noexcept : payload(std::exchange(other.payload, std::monostate())) {}

Value& Value::operator=(const Value& other) {
  // The copy is complete before anything here is replaced, so the source may be an element of this
  // value's own list or map.
  if (this != &other) *this = Value(other);
  return *this;
}

Value& Value::operator=(Value&& other) noexcept {
  // Through a local: the other value may lie inside this one.
  auto taken = std::exchange(other.payload, std::monostate());
  // The old payload ends with the local, after the new one is in place. If a list is assigned its
  // own first element, that element is taken out, swapped in, and only then does the list die.
  // Self-assignment gets its payload back.
  payload.swap(taken);
  return *this;
}

void Value::reset(Type type) {
  if (type == getType()) return;
  switch (type) {
    case Type::NONE:
      payload = std::monostate();
      break;
    case Type::BYTE:
      // The type of the literal selects the alternative: a plain 0 would make this an INTEGER.
      payload = static_cast<unsigned char>(0);
      break;
    case Type::INTEGER:
      payload = 0;
      break;
    case Type::FLOAT:
      payload = 0.0f;
      break;
    case Type::DOUBLE:
      payload = 0.0;
      break;
    case Type::BOOLEAN:
      payload = false;
      break;
    case Type::STRING:
      payload = std::string();
      break;
    case Type::VECTOR:
      payload = std::make_unique<ValueVector>();
      break;
    case Type::MAP:
      payload = std::make_unique<ValueMap>();
      break;
    case Type::INT_KEY_MAP:
      payload = std::make_unique<ValueMapIntKey>();
      break;
  }
}

const ValueVector& Value::listOrEmpty() const { return getType() == Type::VECTOR ? asValueVector() : ValueVectorNull; }
const ValueMap& Value::mapOrEmpty() const { return getType() == Type::MAP ? asValueMap() : ValueMapNull; }

// ---- Conversions ----

namespace {

// Covers bool and byte too, so true reads as 1. Being constrained, such a lambda wins over the
// generic fallback beside it, which is left with null, lists and maps.
template <class T>
concept Number = std::is_arithmetic_v<T>;

}  // namespace

unsigned char Value::asByte() const {
  if (auto* byte = std::get_if<unsigned char>(&payload)) return *byte;
  // Keeps the low eight bits: 300 gives 44 and -1 gives 255.
  return static_cast<unsigned char>(asInt());
}

// Fractions are cut toward zero and large numbers saturate: 2.9 gives 2, 3e9 gives 2147483647.
// Text is read up to the first character that doesn't fit, so "12px" gives 12 and "abc" gives 0.
int Value::asInt() const {
  return std::visit(
      Overloaded{[](const Number auto& number) { return toInt(number); },
                 [](const std::string& text) { return std::atoi(text.c_str()); }, [](const auto&) { return 0; }},
      payload);
}

float Value::asFloat() const { return static_cast<float>(asDouble()); }

double Value::asDouble() const {
  return std::visit(
      Overloaded{[](const Number auto& number) { return static_cast<double>(number); },
                 [](const std::string& text) { return utils::atof(text.c_str()); }, [](const auto&) { return 0.0; }},
      payload);
}

// Text is compared exactly: "0.0", "False" and the empty text all read as true.
bool Value::asBool() const {
  return std::visit(Overloaded{[](const Number auto& number) { return number != 0; },
                               [](const std::string& text) { return text != "0" && text != "false"; },
                               [](const auto&) { return false; }},
                    payload);
}

// A byte becomes the character with that code, not its digits: byte 65 gives "A", integer 65 gives
// "65". Fractions have a fixed number of decimals, so the float 0.5 gives "0.5000000".
std::string Value::asString() const {
  return std::visit(Overloaded{[](unsigned char byte) { return std::string(1, static_cast<char>(byte)); },
                               [](int number) { return std::to_string(number); },
                               [](float number) { return StringUtils::format("%.7f", number); },
                               [](double number) { return StringUtils::format("%.16f", number); },
                               [](bool flag) { return std::string(flag ? "true" : "false"); },
                               [](const std::string& text) { return text; }, [](const auto&) { return std::string(); }},
                    payload);
}

// ---- Description ----

static std::string describe(const Value& value, std::size_t depth) {
  std::string tabs(depth, '\t');
  std::string text;
  // A nested bracket starts on a new line, because its key has already been written on the current
  // one.
  auto open = [&](const char* bracket) { text = (depth > 0 ? "\n" : "") + tabs + bracket + "\n"; };
  // Adds no line feed, since each description ends with its own. A list holding 5 prints "[", then
  // a tab and "0: 5", then "]", each on its own line.
  auto entry = [&](const std::string& key, const Value& held) {
    text += tabs + "\t" + key + ": " + describe(held, depth + 1);
  };
  switch (value.getType()) {
    case Value::Type::VECTOR:
      open("[");
      for (std::size_t i = 0; i < value.asValueVector().size(); ++i) entry(std::to_string(i), value.asValueVector()[i]);
      return text + tabs + "]\n";
    case Value::Type::MAP:
      open("{");
      // The map is unordered, so the entries come in no fixed order.
      for (auto& [key, held] : value.asValueMap()) entry(key, held);
      return text + tabs + "}\n";
    case Value::Type::INT_KEY_MAP:
      open("{");
      for (auto& [key, held] : value.asIntKeyMap()) entry(std::to_string(key), held);
      return text + tabs + "}\n";
    default:
      return value.asString() + "\n";
  }
}

std::string Value::getDescription() const { return '\n' + describe(*this, 0); }

}  // namespace engine
