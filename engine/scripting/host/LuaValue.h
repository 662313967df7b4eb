// A value that native code fills and LuaStack::pushValue hands to scripts in one step, tables included. Copies are
// deep. Rows of the bindings do not need it: they convert their C++ types themselves.
#pragma once
#include <map>
#include <string>
#include <variant>
#include <vector>

#include "engine/foundation/base/Ref.h"
#include "engine/foundation/base/RefPtr.h"

namespace engine {

struct LuaValue;
using LuaValueDict = std::map<std::string, LuaValue>;
using LuaValueArray = std::vector<LuaValue>;

enum class LuaValueType { INT, FLOAT, BOOLEAN, STRING, DICT, ARRAY, OBJECT };

struct LuaValue {
  static LuaValue fromInt(int number) { return {number}; }
  static LuaValue fromFloat(float number) { return {number}; }
  static LuaValue fromString(const char* text) { return {std::string(text ? text : "")}; }
  static LuaValue fromString(const std::string& text) { return {text}; }
  static LuaValue fromDict(const LuaValueDict& dictionary) { return {dictionary}; }
  static LuaValue fromArray(const LuaValueArray& array) { return {array}; }
  static LuaValue fromObject(Ref* object, const std::string& typeName) { return {Object{object, typeName}}; }

  LuaValueType getType() const { return LuaValueType(value.index()); }

  struct Object {
    RefPtr<Ref> object;
    std::string typeName;  // "cc.Node"
  };
  std::variant<int, float, bool, std::string, LuaValueDict, LuaValueArray, Object> value;  // LuaValue{true}
};

}  // namespace engine
