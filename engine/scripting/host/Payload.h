// Bytes from the network as scripts get them: a string, or a list of numbers from 0 to 255.
#pragma once
#include <string_view>

#include "engine/scripting/runtime/convert.h"

namespace engine::script {

struct Payload {
  std::string_view bytes;
  bool asList;
};
template <>
struct Conv<Payload> {
  static void push(lua_State* L, const Payload& payload) {
    if (!payload.asList) return lua_pushlstring(L, payload.bytes.data(), payload.bytes.size());
    lua_createtable(L, int(payload.bytes.size()), 0);
    int place = 0;
    for (const unsigned char byte : payload.bytes) {
      lua_pushinteger(L, byte);
      lua_rawseti(L, -2, ++place);
    }
  }
};

}  // namespace engine::script
