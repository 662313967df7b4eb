// Tables that a function looks into by itself, since their length or their use depends on other arguments.
#pragma once
#include <cstdint>

#include "engine/foundation/base/numbers.h"
#include "engine/scripting/runtime/convert.h"

namespace engine::script {

struct Table {  // a parameter; valid during the call
  lua_State* L;
  int index;
  static constexpr std::int64_t most = 1 << 24;  // elements; a script that asks for more is mistaken

  std::int64_t size() const { return std::int64_t(lua_objlen(L, index)); }
};
template <>
struct Conv<Table> {
  static bool read(lua_State* L, int index, Table& to) {
    to = {L, index};
    return lua_istable(L, index);
  }
};

// The elements 1 to `count`, which is Table::most at most. What is no number counts as 0. Signed whole numbers stop at
// their limits, the others keep their low bits.
template <class T>
std::vector<T> toNumbers(const Table& table, std::int64_t count) {
  std::vector<T> result(std::size_t(count > 0 ? count : 0));
  int i = 0;
  for (T& item : result) {
    lua_pushinteger(table.L, ++i);
    lua_gettable(table.L, table.index);
    const double number = lua_tonumber(table.L, -1);
    if constexpr (std::is_same_v<T, float>)
      item = float(number);
    else if constexpr (std::is_signed_v<T>)
      item = saturate<T>(number);
    else
      item = T(saturate<std::int64_t>(number));
    lua_pop(table.L, 1);
  }
  return result;
}

// The elements 1 to `count`, which may be any number; false when one of them is no point, or for far too many.
inline bool readPoints(const Table& table, unsigned count, std::vector<Vec2>& to) {
  if (count > Table::most) return false;
  for (unsigned i = 1; i <= count; ++i) {
    lua_pushnumber(table.L, i);
    lua_gettable(table.L, table.index);
    const bool good = Conv<Vec2>::read(table.L, lua_gettop(table.L), to.emplace_back());
    lua_pop(table.L, 1);
    if (!good) return false;
  }
  return true;
}

}  // namespace engine::script
