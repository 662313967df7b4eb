// How values cross the border. Conv<T>::read takes an argument, or says that it is none of its kind; push leaves one
// value. A function that a script calls gets its conversions from its C++ signature.
// What can be stands in convert.cpp: every line here is compiled again for each of the 2,000 functions.
#pragma once
#include <string>
#include <type_traits>
#include <vector>

#include "engine/foundation/base/Value.h"
#include "engine/foundation/base/Vector.h"
#include "engine/foundation/math/AffineTransform.h"
#include "engine/foundation/math/Color.h"
#include "engine/foundation/math/Geometry.h"
#include "engine/foundation/math/Mat4.h"
#include "engine/foundation/math/Quaternion.h"
#include "engine/foundation/math/Vec2.h"
#include "engine/foundation/math/Vec3.h"
#include "engine/scripting/runtime/object.h"

namespace engine::script {

template <class T>
struct Conv;

template <class T>
void setField(lua_State* L, const char* name, const T& value) {  // of the table on top
  Conv<T>::push(L, value);
  lua_setfield(L, -2, name);
}

// Whole numbers of 32 bits and more stop at the limits of their type; smaller ones keep their low bits, as colours do.
template <class T>
requires std::is_arithmetic_v<T>
struct Conv<T> {
  static bool read(lua_State* L, int index, T& to);
  static void push(lua_State* L, T value) { lua_pushnumber(L, static_cast<double>(value)); }
};
template <>
struct Conv<bool> {  // a boolean or nil
  static bool read(lua_State* L, int index, bool& to) {
    to = lua_toboolean(L, index);
    return lua_type(L, index) <= LUA_TBOOLEAN;
  }
  static void push(lua_State* L, bool value) { lua_pushboolean(L, value); }
};
template <class T>
requires std::is_enum_v<T>
struct Conv<T> {
  static bool read(lua_State* L, int index, T& to) {
    int number = 0;
    bool good = Conv<int>::read(L, index, number);
    to = static_cast<T>(number);
    return good;
  }
  static void push(lua_State* L, T value) { lua_pushnumber(L, static_cast<int>(value)); }
};

// Text: a string, a number or nil, which is the empty text.
template <>
struct Conv<const char*> {  // valid during the call
  static bool read(lua_State* L, int index, const char*& to);
  static void push(lua_State* L, const char* value) { lua_pushstring(L, value); }
};
template <>
struct Conv<std::string> {
  static bool read(lua_State* L, int index, std::string& to);
  static void push(lua_State* L, const std::string& value) { lua_pushlstring(L, value.data(), value.size()); }
};

// Values that travel as tables with named fields, and free values. convert.cpp lists the fields.
template <class T>
struct ByTable {
  static bool read(lua_State* L, int index, T& to);
  static void push(lua_State* L, const T& value);
};
template <>
struct Conv<Vec2> : ByTable<Vec2> {};
template <>
struct Conv<Vec3> : ByTable<Vec3> {};
template <>
struct Conv<Vec4> : ByTable<Vec4> {};
template <>
struct Conv<Quaternion> : ByTable<Quaternion> {};
template <>
struct Conv<Size> : ByTable<Size> {};
template <>
struct Conv<Rect> : ByTable<Rect> {};
template <>
struct Conv<Color3B> : ByTable<Color3B> {};
template <>
struct Conv<Color4B> : ByTable<Color4B> {};
template <>
struct Conv<Color4F> : ByTable<Color4F> {};
template <>
struct Conv<BlendFunc> : ByTable<BlendFunc> {};
template <>
struct Conv<AffineTransform> : ByTable<AffineTransform> {};
template <>
struct Conv<Mat4> : ByTable<Mat4> {};
template <>
struct Conv<Value> : ByTable<Value> {};
template <>
struct Conv<ValueVector> : ByTable<ValueVector> {};
template <>
struct Conv<ValueMap> : ByTable<ValueMap> {};
template <>
struct Conv<ValueMapIntKey> : ByTable<ValueMapIntKey> {};

template <class T>
requires std::is_class_v<T>
struct Conv<T*> {  // an engine object or nil
  static_assert(sizeof(T) > 0, "include the header of this class");
  using Object = std::remove_const_t<T>;
  using Top = typename TopOf<Object>::type;
  static bool read(lua_State* L, int index, T*& to) {
    void* top;
    bool good = readObject(L, index, typeOf<Object>, top);
    to = fromTop<Object>(top);
    return good;
  }
  static void push(lua_State* L, T* value) {
    Top* top = const_cast<Object*>(value);
    if constexpr (std::is_same_v<Top, Ref>)
      pushCounted(L, top, typeOf<Object>);
    else if (top)
      pushLoose(L, top, typeid(*top), typeOf<Object>);
    else
      lua_pushnil(L);
  }
};
template <class T>
bool exists(const T&) {
  return true;
}
template <class T>
bool exists(T* object) {
  return object;
}

// Lists leave out what does not fit, also objects whose class scripts do not know, and close the gap.
template <class T, class List>
struct ByList {
  static bool read(lua_State* L, int index, List& to) {
    if (!lua_istable(L, index)) return false;
    for (int i = 1, size = int(lua_objlen(L, index)); i <= size; ++i) {
      lua_pushinteger(L, i);
      lua_gettable(L, index);
      T item{};
      if (!lua_isnil(L, -1) && Conv<T>::read(L, lua_gettop(L), item) && exists(item)) {
        if constexpr (requires { to.pushBack(item); })
          to.pushBack(item);
        else
          to.push_back(std::move(item));
      }
      lua_pop(L, 1);
    }
    return true;
  }
  static void push(lua_State* L, const List& value) {
    // New userdata may set off a collection, whose finalizers may change a list of objects: a copy stays and keeps
    // them.
    const std::conditional_t<std::is_pointer_v<T>, List, const List&> items = value;
    lua_createtable(L, int(items.size()), 0);
    int i = 0;
    for (const T& item : items)
      if (known(item)) {
        Conv<T>::push(L, item);
        lua_rawseti(L, -2, ++i);
      }
  }

 private:
  static bool known(const T& item) {
    if constexpr (std::is_pointer_v<T>)
      return item && typeOfObject(typeid(*item));
    else
      return true;
  }
};
template <class T>
struct Conv<std::vector<T>> : ByList<T, std::vector<T>> {};
template <>
struct Conv<std::vector<Vec2>> : ByList<Vec2, std::vector<Vec2>> {  // points: all of them or none
  static bool read(lua_State* L, int index, std::vector<Vec2>& to);
};
template <class T>
struct Conv<Vector<T>> : ByList<T, Vector<T>> {};

// A result that brings a reference of its own, as that of a `new...` function: the script releases it.
template <class T>
struct Given {
  T* object;
};
template <class T>
struct Conv<Given<T>> {
  static void push(lua_State* L, const Given<T>& value) {
    Conv<T*>::push(L, value.object);
    if (value.object) give(*value.object);
  }
};

}  // namespace engine::script
