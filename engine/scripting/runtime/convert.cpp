/*
 * Carries values between the Lua stack and C++: numbers, texts, small structs as tables with named
 * fields, matrices as lists, and nested Value trees. A read returns false when the argument does
 * not convert, and may have changed its target by then; a push adds one value to the stack. The
 * structs share one reader and one writer, which walk the members through the fields() overloads,
 * while Value trees go through ValueReader and push specializations that call each other. Indices
 * must count from the bottom of the stack, since several readers push a key before they use them.
 */
#include "engine/scripting/runtime/convert.h"

#include <concepts>
#include <cstdlib>
#include <limits>

#include "engine/foundation/base/numbers.h"
#include "engine/scripting/runtime/mistakes.h"

namespace engine::script {

namespace {

template <class T>
T fromNumber(double number) {
  // Types narrower than int go through int and wrap: 300 for an unsigned char becomes 44, not 255.
  // Casting a double that is out of range directly would be undefined in C++.
  if constexpr (std::is_floating_point_v<T>)
    return static_cast<T>(number);
  else if constexpr (sizeof(T) < sizeof(int))
    return static_cast<T>(toInt(number));
  else
    return saturate<T>(number);
}

// ---- Tables with named fields: one line a type serves both directions ----

template <class V, class T>
concept Is = std::same_as<std::remove_const_t<V>, T>;
// Is ignores const, so one overload serves both read, which passes a value to fill, and push,
// which passes a const one.
void fields(Is<Vec2> auto& v, auto visit) {
  visit("x", v.x);
  visit("y", v.y);
}
template <class V>
concept HasXyz = Is<V, Vec3> || Is<V, Vec4> || Is<V, Quaternion>;
void fields(HasXyz auto& v, auto visit) {
  visit("x", v.x);
  visit("y", v.y);
  visit("z", v.z);
  if constexpr (requires { v.w; }) visit("w", v.w);
}
void fields(Is<Size> auto& v, auto visit) {
  visit("width", v.width);
  visit("height", v.height);
}
// The table is flat: x, y, width and height side by side. visit is copied into both calls, so a
// visitor must keep its results behind references, as the lambdas below do.
void fields(Is<Rect> auto& v, auto visit) {
  fields(v.origin, visit);
  fields(v.size, visit);
}
template <class V>
concept HasRgb = Is<V, Color3B> || Is<V, Color4B> || Is<V, Color4F>;
void fields(HasRgb auto& v, auto visit) {
  visit("r", v.r);
  visit("g", v.g);
  visit("b", v.b);
  if constexpr (requires { v.a; }) visit("a", v.a);
}
void fields(Is<BlendFunc> auto& v, auto visit) {
  visit("src", v.src);
  visit("dst", v.dst);
}
void fields(Is<AffineTransform> auto& v, auto visit) {
  visit("a", v.a);
  visit("b", v.b);
  visit("c", v.c);
  visit("d", v.d);
  visit("tx", v.tx);
  visit("ty", v.ty);
}

// ---- Free values ----

std::string text(lua_State* L, int index) {  // of a copy: Lua would turn a number into a text in its place
  // The length comes from Lua, so zero bytes inside a text survive. Callers first make sure of a
  // string or a number; for anything else start would be null.
  size_t size;
  lua_pushvalue(L, index);
  const char* start = lua_tolstring(L, -1, &size);
  std::string result(start, size);
  lua_pop(L, 1);
  return result;
}

int leadingNumber(const std::string& text) {  // "12abc" is 12, "abc" is 0
  return saturate<int>(static_cast<double>(std::strtol(text.c_str(), nullptr, 10)));
}

// A table may contain itself, or one table many times on every level: both end as a failure.
struct ValueReader {
  lua_State* L;
  // depth is the number of tables open on the current path, so neighbours do not add up; count
  // grows with each value visited and never falls. A failure leaves depth as it is, because it
  // ends the whole read.
  int depth = 0, count = 0;

  bool read(int index, Value& to) {
    if (++count > 1'000'000) return false;
    switch (lua_type(L, index)) {
      case LUA_TBOOLEAN:
        to = bool(lua_toboolean(L, index));
        return true;
      case LUA_TNUMBER:
        to = lua_tonumber(L, index);
        return true;
      case LUA_TSTRING:
        to = text(L, index);
        return true;
      case LUA_TTABLE:
        break;
      default:
        return true;  // no value; lists and maps leave it out
    }
    if (!lua_checkstack(L, 8)) return false;
    // The first element alone decides: {10, x = 5} becomes a list and loses x, while {[2] = 5} and
    // an empty table become maps.
    lua_pushinteger(L, 1);
    lua_gettable(L, index);
    const bool list = !lua_isnil(L, -1);
    lua_pop(L, 1);
    if (list) {
      to = ValueVector();
      return read(index, to.asValueVector());
    }
    to = ValueMap();
    return read(index, to.asValueMap());
  }
  bool read(int index, ValueVector& to) {
    if (++depth > 100) return false;
    for (int i = 1, size = int(lua_objlen(L, index)); i <= size; ++i) {
      lua_pushinteger(L, i);
      lua_gettable(L, index);
      Value item;
      if (!read(lua_gettop(L), item)) return false;
      // Items without a value are left out and later ones move up: {1, print, 3} gives a list of
      // two.
      if (!item.isNull()) to.push_back(std::move(item));
      lua_pop(L, 1);
    }
    --depth;
    return true;
  }
  template <class Map>
  bool read(int index, Map& to) {
    if (++depth > 100) return false;
    for (lua_pushnil(L); lua_next(L, index); lua_pop(L, 1)) {
      Value item;
      // Numbers pass this test as well, other keys are skipped. The continue still runs lua_pop,
      // which leaves the key that lua_next needs.
      if (!lua_isstring(L, -2)) continue;
      if (!read(lua_gettop(L), item)) return false;
      if (item.isNull()) continue;
      // Had the key itself been turned into a text here, lua_next would lose its place in the
      // table.
      std::string key = text(L, lua_gettop(L) - 1);
      if constexpr (std::is_same_v<Map, ValueMapIntKey>)
        to[leadingNumber(key)] = std::move(item);
      else
        to[std::move(key)] = std::move(item);
    }
    --depth;
    return true;
  }
};

// A failed read returns from the middle of nested tables with their keys and items still on the
// stack; settop clears them.
template <class T>
bool readValue(lua_State* L, int index, T& to) {
  const int top = lua_gettop(L);
  const bool good = ValueReader{L}.read(index, to);
  lua_settop(L, top);
  return good;
}

}  // namespace

template <class T>
requires std::is_arithmetic_v<T>
bool Conv<T>::read(lua_State* L, int index, T& to) {
  const double number = lua_tonumber(L, index);
  to = fromNumber<T>(number);
  return number != 0 || lua_isnumber(L, index);  // 0 also stands for "not a number": only then ask again
}
// The body of read exists only in this file, so a number type without a line here would fail to
// link where it is used.
template struct Conv<short>;
template struct Conv<unsigned short>;  // every number type in use
template struct Conv<signed char>;
template struct Conv<unsigned char>;
template struct Conv<int>;
template struct Conv<unsigned>;
template struct Conv<long>;
template struct Conv<unsigned long>;
template struct Conv<float>;
template struct Conv<double>;

// The pointer belongs to Lua and holds only while the string is still referenced there. Nil counts
// as an empty text; a table or a boolean gives null and so fails.
bool Conv<const char*>::read(lua_State* L, int index, const char*& to) {
  to = lua_isnil(L, index) ? "" : lua_tostring(L, index);
  return to;
}
// Nil succeeds and leaves the target as the caller set it.
bool Conv<std::string>::read(lua_State* L, int index, std::string& to) {
  if (!lua_isstring(L, index)) return lua_isnil(L, index);
  to = text(L, index);
  return true;
}

// Missing fields become 0, so {x = 5} is the Vec2 (5, 0). A table with none of the names still
// converts, but is reported.
template <class T>
bool ByTable<T>::read(lua_State* L, int index, T& to) {
  if (!lua_istable(L, index)) return false;
  bool found = false;
  fields(to, [&](const char* name, auto& field) {
    lua_getfield(L, index, name);
    const double number = lua_tonumber(L, -1);
    found = found || number != 0 || !lua_isnil(L, -1);
    field = fromNumber<std::decay_t<decltype(field)>>(number);
    lua_pop(L, 1);
  });
  if (!found) {
    std::string names;
    fields(to, [&](const char* name, auto&) { names += (names.empty() ? "" : ", ") + std::string(name); });
    tellOfNoField(L, index, names);
  }
  return true;
}
template <class T>
void ByTable<T>::push(lua_State* L, const T& value) {
  lua_newtable(L);
  fields(value, [&](const char* name, auto field) {
    lua_pushnumber(L, field);
    lua_setfield(L, -2, name);
  });
}

template <>
bool ByTable<Value>::read(lua_State* L, int index, Value& to) {
  return readValue(L, index, to);
}
// Unlike a read into Value, this takes an empty table as an empty list.
template <>
bool ByTable<ValueVector>::read(lua_State* L, int index, ValueVector& to) {
  return lua_istable(L, index) && readValue(L, index, to);
}
// A list is accepted too: {10, 20} arrives under the keys "1" and "2".
template <>
bool ByTable<ValueMap>::read(lua_State* L, int index, ValueMap& to) {
  return lua_istable(L, index) && readValue(L, index, to);
}

template <>
bool ByTable<ValueMapIntKey>::read(lua_State* L, int index, ValueMapIntKey& to) {
  return lua_istable(L, index) && readValue(L, index, to);
}

// Declared ahead because the containers below push their items through it, and C++ wants a
// specialization declared before its first use.
template <>
void ByTable<Value>::push(lua_State* L, const Value& value);
template <>
void ByTable<ValueVector>::push(lua_State* L, const ValueVector& value) {
  lua_createtable(L, int(value.size()), 0);
  int i = 0;
  for (const Value& item : value) {
    Conv<Value>::push(L, item);
    // i advances only for items that are kept, so the Lua list has no holes.
    if (lua_isnil(L, -1))
      lua_pop(L, 1);
    else
      lua_rawseti(L, -2, ++i);
  }
}
template <>
void ByTable<ValueMap>::push(lua_State* L, const ValueMap& value) {
  lua_createtable(L, 0, int(value.size()));
  for (const auto& [key, item] : value) {
    Conv<std::string>::push(L, key);
    Conv<Value>::push(L, item);
    // An item that came out as nil needs no test: assigning nil leaves the key absent.
    lua_rawset(L, -3);
  }
}
template <>
void ByTable<ValueMapIntKey>::push(lua_State* L, const ValueMapIntKey& value) {
  lua_createtable(L, 0, int(value.size()));
  for (const auto& [key, item] : value) {  // scripts find "12", not 12
    Conv<std::string>::push(L, std::to_string(key));
    Conv<Value>::push(L, item);
    lua_rawset(L, -3);
  }
}

template <>
void ByTable<Value>::push(lua_State* L, const Value& value) {
  if (!lua_checkstack(L, 4)) return lua_pushnil(L);  // nested too deeply; no error, since no script may be running
  // Each case must push exactly one value, since the containers above pop or store one for each
  // item.
  switch (value.getType()) {
    case Value::Type::INTEGER:
      return lua_pushnumber(L, value.asInt());
    case Value::Type::FLOAT:
    case Value::Type::DOUBLE:
      return lua_pushnumber(L, value.asDouble());
    case Value::Type::BOOLEAN:
      return lua_pushboolean(L, value.asBool());
    case Value::Type::STRING:
      return Conv<std::string>::push(L, value.asString());
    case Value::Type::VECTOR:
      return Conv<ValueVector>::push(L, value.asValueVector());
    case Value::Type::MAP:
      return Conv<ValueMap>::push(L, value.asValueMap());
    case Value::Type::INT_KEY_MAP:
      return Conv<ValueMapIntKey>::push(L, value.asIntKeyMap());
    case Value::Type::NONE:
    case Value::Type::BYTE:
      lua_pushnil(L);  // bytes never reach scripts
  }
}

// The count must match the table's length, so a list of 3 from which only 2 points were read fails
// as a whole.
bool Conv<std::vector<Vec2>>::read(lua_State* L, int index, std::vector<Vec2>& to) {
  return ByList::read(L, index, to) && to.size() == lua_objlen(L, index);
}

// ---- Transforms ----

// One number that is missing says that this is no transform at all.
template <>
bool ByTable<AffineTransform>::read(lua_State* L, int index, AffineTransform& to) {
  if (!lua_istable(L, index)) return false;
  // Reading goes on after a gap, so a failed read has still overwritten all fields, with 0 for the
  // missing ones.
  bool whole = true;
  fields(to, [&](const char* name, float& field) {
    lua_getfield(L, index, name);
    whole = whole && !lua_isnil(L, -1);
    field = static_cast<float>(lua_tonumber(L, -1));
    lua_pop(L, 1);
  });
  return whole;
}
template <>
bool ByTable<Mat4>::read(lua_State* L, int index, Mat4& to) {  // a list, column by column
  if (!lua_istable(L, index) || lua_objlen(L, index) != std::size(to.m)) return false;
  for (int i = 0; float& item : to.m) {
    // Lua lists start at 1, hence the increment before use.
    lua_pushinteger(L, ++i);
    lua_gettable(L, index);
    item = static_cast<float>(lua_tonumber(L, -1));
    lua_pop(L, 1);
  }
  return true;
}
template <>
void ByTable<Mat4>::push(lua_State* L, const Mat4& value) {
  lua_createtable(L, std::size(value.m), 0);
  for (int i = 0; float item : value.m) {
    lua_pushnumber(L, item);
    lua_rawseti(L, -2, ++i);
  }
}

// Value, its containers and Mat4 need no line here: both their read and push are specialized
// above, and they have no fields() overload for the general bodies.
template struct ByTable<Vec2>;
template struct ByTable<Vec3>;
template struct ByTable<Vec4>;
template struct ByTable<Quaternion>;
template struct ByTable<Size>;
template struct ByTable<Rect>;
template struct ByTable<Color3B>;
template struct ByTable<Color4B>;
template struct ByTable<Color4F>;
template struct ByTable<BlendFunc>;
// Only push comes from the general template here, as read is already specialized above.
template struct ByTable<AffineTransform>;

}  // namespace engine::script
