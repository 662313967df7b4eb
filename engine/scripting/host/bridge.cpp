/*
 * Lets scripts call a class method of the native shell by name. The script's table becomes a Plist
 * dictionary, the method runs with it, and push() turns its answer back into a Lua value. The
 * script gets two results either way: true and the answer, or false and a Failure code.
 */
#include "engine/scripting/host/bridge.h"

#include <lua.hpp>

#include "engine/foundation/base/log.h"
#include "engine/scripting/host/LuaBridge.h"
#include "engine/scripting/runtime/convert.h"
#include "kit/classes.h"

namespace engine {

namespace {

enum Failure { WRONG_ARGUMENTS = -1, NO_CLASS = -2, RAISED = -4, NO_METHOD = -5 };

kit::Plist::Dictionary readDictionary(lua_State* L, int table) {
  kit::Plist::Dictionary dictionary;
  for (lua_pushnil(L); lua_next(L, table); lua_pop(L, 1)) {
    std::string key;
    // The key lies just below the value. One that does not read as a string is left out, and
    // continue still runs the pop that lua_next needs.
    if (!script::Conv<std::string>::read(L, lua_gettop(L) - 1, key)) continue;
    // Values of other types, such as a nested table, are left out.
    switch (lua_type(L, -1)) {
      case LUA_TNUMBER:
        dictionary[key].value = lua_tonumber(L, -1);
        break;
      case LUA_TBOOLEAN:
        dictionary[key].value = lua_toboolean(L, -1) != 0;
        break;
      case LUA_TSTRING:
        dictionary[key].value = lua_tostring(L, -1);
        break;
      case LUA_TFUNCTION:
        dictionary[key].value = std::int64_t(LuaBridge::retainFunctionId(L, -1));
        break;
    }
  }
  return dictionary;
}

std::string describe(const kit::Plist& plist) {  // a list, as the shell would print it
  if (!plist.array()) return plist.toText();
  std::string text = "(";
  for (const kit::Plist& item : *plist.array()) text += (text == "(" ? "\n    " : ",\n    ") + describe(item);
  return text + "\n)";
}

void push(lua_State* L, const kit::Plist& plist) {
  // A nested dictionary leaves its table on the stack while its items are pushed, so each level
  // asks for room.
  luaL_checkstack(L, 4, "the answer is nested too deeply");
  if (auto flag = std::get_if<bool>(&plist.value)) return lua_pushboolean(L, *flag);
  if (auto dictionary = plist.dictionary()) {
    lua_createtable(L, 0, int(dictionary->size()));
    for (const auto& [key, item] : *dictionary) {
      push(L, item);
      lua_setfield(L, -2, key.c_str());
    }
    return;
  }
  if (std::holds_alternative<std::int64_t>(plist.value) || std::holds_alternative<double>(plist.value))
    return lua_pushnumber(L, plist.toDouble());
  script::Conv<std::string>::push(L, describe(plist));
}

int callStaticMethod(lua_State* L) {
  const auto fail = [L](Failure code) {
    lua_pushboolean(L, false);
    lua_pushinteger(L, code);
    return 2;
  };
  // A number passes as a string here. The third argument need not be a table but must be there, if
  // only as nil.
  if (lua_gettop(L) != 3 || !lua_isstring(L, 1) || !lua_isstring(L, 2)) return fail(WRONG_ARGUMENTS);
  const char* className = lua_tostring(L, 1);
  std::string selector = lua_tostring(L, 2);
  // With a table, "share" becomes "share:", the form that takes an argument; with nil it stays
  // "share".
  if (lua_istable(L, 3)) selector += ':';
  if (!kit::isClass(className)) return fail(NO_CLASS);
  const kit::ClassMethod method = kit::findClassMethod(className, selector);
  if (!method) return fail(NO_METHOD);
  try {
    const auto answer = method(lua_istable(L, 3) ? readDictionary(L, 3) : kit::Plist::Dictionary());
    lua_pushboolean(L, true);
    if (answer)
      push(L, *answer);
    else
      lua_pushnil(L);
    return 2;
  } catch (const std::exception& error) {
    log("EXCEPTION THROW: %s", error.what());
    // By now true may lie on the stack; Lua takes just the two topmost values, false and -4.
    return fail(RAISED);
  }
}

}  // namespace

void openClassMethodBridge(lua_State* L) {
  lua_newtable(L);
  lua_pushcfunction(L, callStaticMethod);
  lua_setfield(L, -2, "callStaticMethod");
  lua_setglobal(L, "LuaObjcBridge");
}

}  // namespace engine
