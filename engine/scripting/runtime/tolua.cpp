#include <algorithm>
#include "engine/scripting/runtime/classes.h"

// The module `tolua`: what scripts can ask and change about engine objects. Its functions forgive surplus arguments;
// some look at the last one.

namespace engine::script {

namespace {

int type(lua_State* L) {
  pushTypeName(L, std::max(lua_gettop(L), 1));
  return 1;
}

int isnull(lua_State* L) {
  const int index = std::max(lua_gettop(L), 1);
  const Box* box = toBox(L, index);
  lua_pushboolean(L, box ? !box->object : !lua_touserdata(L, index));
  return 1;
}

// "cc.Sprite", "Sprite" or "CCSprite"; CCArray and its like have no other name.
const Type* castTarget(const std::string& name) {
  const Type* whole = typeNamed(name.c_str());
  if (whole) return whole;
  return typeOfClass(name.starts_with("CC") ? name.substr(2) : name);
}

// An object takes the named class if it is one in C++; otherwise it stays what it is.
int cast(lua_State* L) {
  if (lua_istable(L, 1)) {
    lua_getfield(L, 1, ".c_instance");
    lua_replace(L, 1);
  }
  const Box* box = toBox(L, 1);
  const Type* wanted = lua_isstring(L, 2) ? castTarget(lua_tostring(L, 2)) : nullptr;
  if (!box || !box->object || !wanted) {
    lua_pushnil(L);
    return 1;
  }
  if (box->type->fits && wanted->fits)
    if (Ref* object = fromTop<Ref>(box->object); wanted->fits(*object)) pushCounted(L, object, *wanted);
  lua_settop(L, 1);
  return 1;
}

int inherit(lua_State* L) {  // the table stands for the object from now on
  if (lua_istable(L, 1)) {
    lua_settop(L, 2);
    lua_setfield(L, 1, ".c_instance");
  }
  return 0;
}

int setpeer(lua_State* L) {
  if (!toBox(L, 1)) return luaL_error(L, "Invalid argument #1 to setpeer: userdata expected.");
  lua_settop(L, 2);
  if (lua_istable(L, 2) || lua_isnil(L, 2)) setFields(L, 1);
  return 0;
}
int getpeer(lua_State* L) {
  const Box* box = toBox(L, 1);
  if (box && box->fields)
    lua_getfenv(L, 1);
  else
    lua_pushnil(L);
  return 1;
}

int getcfunction(lua_State* L) {
  if (!lua_isstring(L, 2)) return luaL_error(L, "Invalid argument #2 to getcfunction: string expected.");
  if (!lua_getmetatable(L, 1)) return luaL_error(L, "Invalid argument #1 to getcfunction: class or object expected.");
  const Type* type = typeOfValue(L, 1);
  return type ? pushReplaced(L, *type, 2) : 0;
}

int own(lua_State* L, bool owned) {  // whether that is a change
  Box* box = toBox(L, 1);
  if (box) lua_gc(L, LUA_GCCOLLECT, 0);
  const bool changes = box && box->owned != owned;
  if (changes) {
    box->owned = owned;
    keepFields(L, 1);
  }
  lua_pushboolean(L, changes);
  return 1;
}
int takeownership(lua_State* L) { return own(L, true); }
int releaseownership(lua_State* L) { return own(L, false); }

}  // namespace

void openModule(lua_State* L) {
  const luaL_Reg functions[] = {{"type", type},
                                {"isnull", isnull},
                                {"cast", cast},
                                {"inherit", inherit},
                                {"setpeer", setpeer},
                                {"getpeer", getpeer},
                                {"getcfunction", getcfunction},
                                {"takeownership", takeownership},
                                {"releaseownership", releaseownership},
                                {}};
  luaL_register(L, "tolua", functions);
  lua_pop(L, 1);
}

}  // namespace engine::script
