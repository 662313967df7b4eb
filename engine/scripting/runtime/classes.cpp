#include "engine/scripting/runtime/classes.h"
#include <algorithm>
#include <cstring>
#include <string>
#include <utility>

// The tables of a class:
//   functions             its own, copies of inherited ones, and ".backup"
//   cc.Node               the class table, empty but for ".isclass"; reads and assignments go to the functions
//   metatable             of the class table and the objects: finds functions without a native step
//   metatableWithFields   of objects on which scripts stored fields: looks there first
// Scripts never see a metatable: getmetatable answers the functions, and those of the base for functions.

namespace engine::script {

namespace {

int copies = 0;  // registry reference: name -> functions table that has a copy -> the copy

bool pushRaw(lua_State* L, int table, int key) {  // false for nil
  if (!lua_istable(L, table)) return false;
  lua_pushvalue(L, key);
  lua_rawget(L, table);
  return !lua_isnil(L, -1);
}

// ---- Inheritance ----
// A walk from class to class would cost more than most functions. So a class keeps a copy of each inherited function
// that was called on it, until somebody assigns to that name on any class.

int inherit(lua_State* L) {  // (functions, key); upvalue 1: the class
  const Type& type = *static_cast<const Type*>(lua_touserdata(L, lua_upvalueindex(1)));
  for (int depth = type.depth; depth--;) {
    lua_settop(L, 2);
    lua_rawgeti(L, LUA_REGISTRYINDEX, type.line[depth]->functions);
    if (!pushRaw(L, 3, 2)) continue;
    lua_pushvalue(L, 2);
    lua_pushvalue(L, 4);
    lua_rawset(L, 1);
    lua_rawgeti(L, LUA_REGISTRYINDEX, copies);
    if (!pushRaw(L, 5, 2)) {
      lua_newtable(L);
      lua_pushvalue(L, 2);
      lua_pushvalue(L, -2);
      lua_rawset(L, 5);
    }
    lua_pushvalue(L, 1);
    lua_pushvalue(L, 4);
    lua_rawset(L, -3);
    lua_settop(L, 4);
    return 1;
  }
  return 0;
}

void dropCopies(lua_State* L, int key) {
  const int all = lua_gettop(L) + 1, holders = all + 1, holder = all + 2, copy = all + 3;
  lua_rawgeti(L, LUA_REGISTRYINDEX, copies);
  if (pushRaw(L, all, key)) {
    for (lua_pushnil(L); lua_next(L, holders); lua_settop(L, holder)) {
      // A script may have put its own function there, through getmetatable, where nobody hears of it.
      if (!pushRaw(L, holder, key) || !lua_rawequal(L, copy, -1)) continue;
      lua_pushvalue(L, key);
      lua_pushnil(L);
      lua_rawset(L, holder);
    }
    lua_pushvalue(L, key);
    lua_pushnil(L);
    lua_rawset(L, all);
  }
  lua_settop(L, all - 1);
}

// ---- Assignment ----

// Keeps what an assignment replaces, in the class where it was found. The first one stays: that is the engine's.
void save(lua_State* L, const Type& type, int key) {
  const int functions = lua_gettop(L) + 1, saved = functions + 1;
  for (int depth = type.depth; depth >= 0; --depth) {
    lua_settop(L, functions - 1);
    lua_rawgeti(L, LUA_REGISTRYINDEX, type.line[depth]->functions);
    lua_pushliteral(L, ".backup");
    lua_rawget(L, functions);
    if (pushRaw(L, saved, key)) break;
    if (!pushRaw(L, functions, key)) continue;
    lua_pushvalue(L, key);
    lua_insert(L, -2);
    if (lua_istable(L, saved)) lua_rawset(L, saved);
    break;
  }
  lua_settop(L, functions - 1);
}

int assignToClass(lua_State* L) {  // (class table, key, value)
  const Type& type = *typeOfValue(L, 1);
  dropCopies(L, 2);  // so that save() finds only what classes have of their own
  save(L, type, 2);
  lua_rawgeti(L, LUA_REGISTRYINDEX, type.functions);
  lua_replace(L, 1);
  lua_rawset(L, 1);
  return 0;
}
int assignToFunctions(lua_State* L) {  // (functions, key, value), for a key that they have not
  dropCopies(L, 2);
  lua_rawset(L, 1);
  return 0;
}

int readField(lua_State* L) {  // upvalue 1: the functions
  lua_getfenv(L, 1);
  lua_pushvalue(L, 2);
  lua_gettable(L, -2);
  if (lua_isnil(L, -1)) {
    lua_pushvalue(L, 2);
    lua_gettable(L, lua_upvalueindex(1));
  }
  return 1;
}
int writeField(lua_State* L) {
  lua_getfenv(L, 1);
  lua_insert(L, 2);
  lua_settable(L, 2);
  return 0;
}
int assign(lua_State* L) {  // to a class, or the first field of an object
  if (!toBox(L, 1)) return assignToClass(L);
  lua_newtable(L);
  setFields(L, 1);
  return writeField(L);
}

// ---- Properties: fields of objects that native functions read and write ----

// What a class or the nearest of its bases has under the key, in the table of that name beside its functions.
bool pushBeside(lua_State* L, const Type& type, const char* table, int key) {
  const int top = lua_gettop(L);
  for (int depth = type.depth; depth >= 0; --depth) {
    lua_rawgeti(L, LUA_REGISTRYINDEX, type.line[depth]->functions);
    lua_pushstring(L, table);
    lua_rawget(L, -2);
    if (pushRaw(L, lua_gettop(L), key)) return true;
    lua_settop(L, top);
  }
  return false;
}
int readProperty(lua_State* L) {  // upvalue 1: the functions, or what reads fields
  const Box* box = toBox(L, 1);
  lua_pushvalue(L, lua_upvalueindex(1));
  if (lua_isfunction(L, -1)) {
    lua_pushvalue(L, 1);
    lua_pushvalue(L, 2);
    lua_call(L, 2, 1);
  } else {
    lua_pushvalue(L, 2);
    lua_gettable(L, -2);
  }
  if (lua_isnil(L, -1) && box && pushBeside(L, *box->type, ".get", 2)) {
    lua_pushvalue(L, 1);
    lua_call(L, 1, 1);
  }
  return 1;
}
int writeProperty(lua_State* L) {  // upvalue 1: what writes fields
  const Box* box = toBox(L, 1);
  if (box && pushBeside(L, *box->type, ".set", 2)) {
    lua_pushvalue(L, 1);
    lua_pushvalue(L, 3);
    lua_call(L, 2, 0);
    return 0;
  }
  lua_settop(L, 3);
  lua_pushvalue(L, lua_upvalueindex(1));
  lua_insert(L, 1);
  lua_call(L, 3, 0);
  return 0;
}

// ---- Other events ----

int call(lua_State* L) {  // CCPoint(3, 4)
  if (lua_istable(L, 1))
    lua_getfield(L, 1, ".call");
  else
    lua_pushnil(L);
  if (!lua_isfunction(L, -1)) return luaL_error(L, "Attempt to call a non-callable object.");
  lua_insert(L, 1);
  lua_call(L, lua_gettop(L) - 1, 1);
  return 1;
}
int calculate(lua_State* L) { return luaL_error(L, "Attempt to perform operation on an invalid operand"); }
int collect(lua_State* L) {
  Box* box = toBox(L, 1);
  if (box && box->object && box->owned && box->type->destroy)
    box->type->destroy(std::exchange(box->object, nullptr));  // the finalizer of something else may still ask for it
  return 0;
}

// ---- Tables ----

void setFunction(lua_State* L, const char* name, lua_CFunction function) {
  lua_pushcfunction(L, function);
  lua_setfield(L, -2, name);
}

// Puts a metatable in the place of its __index. That comes first, into a table with room for all: there it is found at
// once. `visible` is what getmetatable answers; 0 for nothing.
void makeMetatable(lua_State* L, const Type& type, lua_CFunction assignment, int visible) {
  lua_createtable(L, 0, 12);
  lua_insert(L, -2);
  lua_setfield(L, -2, "__index");
  setFunction(L, "__newindex", assignment);
  if (visible)
    lua_rawgeti(L, LUA_REGISTRYINDEX, visible);
  else
    lua_pushboolean(L, false);
  lua_setfield(L, -2, "__metatable");
  lua_pushlightuserdata(L, const_cast<char*>(&boxMark));
  lua_pushlightuserdata(L, const_cast<Type*>(&type));
  lua_rawset(L, -3);  // for typeOfValue()
}
int objectMetatable(lua_State* L, const Type& type, lua_CFunction assignment) {
  makeMetatable(L, type, assignment, type.functions);
  setFunction(L, "__call", call);
  for (const char* event : {"__add", "__sub", "__mul", "__div", "__lt", "__le"}) setFunction(L, event, calculate);
  if (!type.fits) setFunction(L, "__gc", collect);
  return luaL_ref(L, LUA_REGISTRYINDEX);
}

bool isFunctions(lua_State* L, int index, const Type& type) {  // rather than the class table
  lua_rawgeti(L, LUA_REGISTRYINDEX, type.functions);
  return lua_rawequal(L, index, -1);
}

}  // namespace

void openClasses(lua_State* L) {
  lua_newtable(L);
  copies = luaL_ref(L, LUA_REGISTRYINDEX);
}

void declare(lua_State* L, Type& type, const std::type_info& actual, const char* name, const char* base) {
  const Type* parent = *base ? typeNamed(base) : nullptr;
  if (*base && !parent) luaL_error(L, "%s is declared before its base %s", name, base);
  type.name = name;
  type.hasProperties = false;
  type.depth = parent ? parent->depth + 1 : 0;
  if (parent) std::copy_n(parent->line, type.depth, type.line);
  type.line[type.depth] = &type;
  addType(type, actual);

  lua_newtable(L);
  lua_newtable(L);
  lua_setfield(L, -2, ".backup");
  lua_pushlightuserdata(L, &type);
  lua_pushcclosure(L, inherit, 1);
  makeMetatable(L, type, assignToFunctions, parent ? parent->functions : 0);
  lua_setmetatable(L, -2);
  lua_pushvalue(L, -1);
  type.functions = luaL_ref(L, LUA_REGISTRYINDEX);
  lua_pushvalue(L, -1);
  type.metatable = objectMetatable(L, type, assign);
  lua_pushcclosure(L, readField, 1);
  type.metatableWithFields = objectMetatable(L, type, writeField);

  if (parent && parent->hasProperties) showProperties(L, type);

  const char* dot = std::strchr(name, '.');  // "cc.Node": field Node of the global table cc
  if (dot)
    luaL_findtable(L, LUA_GLOBALSINDEX, std::string(name, dot).c_str(), 1);
  else
    lua_pushvalue(L, LUA_GLOBALSINDEX);
  lua_newtable(L);
  lua_pushboolean(L, true);
  lua_setfield(L, -2, ".isclass");
  lua_rawgeti(L, LUA_REGISTRYINDEX, type.metatable);
  lua_setmetatable(L, -2);
  lua_setfield(L, -2, dot ? dot + 1 : name);
  lua_pop(L, 1);
}

void showProperties(lua_State* L, Type& type) {
  if (type.hasProperties) return;
  type.hasProperties = true;
  for (const int metatable : {type.metatable, type.metatableWithFields}) {
    lua_rawgeti(L, LUA_REGISTRYINDEX, metatable);
    lua_getfield(L, -1, "__index");
    lua_pushcclosure(L, readProperty, 1);
    lua_setfield(L, -2, "__index");
    lua_getfield(L, -1, "__newindex");
    lua_pushcclosure(L, writeProperty, 1);
    lua_setfield(L, -2, "__newindex");
    lua_pop(L, 1);
  }
}

void setMetatable(lua_State* L, int index) {
  const Box& box = *toBox(L, index);
  lua_rawgeti(L, LUA_REGISTRYINDEX, box.fields ? box.type->metatableWithFields : box.type->metatable);
  lua_setmetatable(L, index);
}
void setFields(lua_State* L, int index) {
  Box& box = *toBox(L, index);
  box.fields = lua_istable(L, -1);
  if (!box.fields) {
    lua_pop(L, 1);
    lua_pushvalue(L, LUA_GLOBALSINDEX);
  }  // any table but the old one
  lua_setfenv(L, index);
  setMetatable(L, index);
  keepFields(L, index);
}

// ---- What a value is ----

const Type* typeOfValue(lua_State* L, int index) {
  if (!lua_getmetatable(L, index)) return nullptr;
  lua_pushlightuserdata(L, const_cast<char*>(&boxMark));
  lua_rawget(L, -2);
  auto type = static_cast<const Type*>(lua_touserdata(L, -1));
  lua_pop(L, 2);
  return type;
}
const char* pushTypeName(lua_State* L, int index) {
  const Type* type = lua_isnone(L, index) ? nullptr : typeOfValue(L, index);
  if (lua_isnone(L, index))
    lua_pushliteral(L, "[no object]");
  else if (toBox(L, index))
    lua_pushstring(L, type->name);
  else if (lua_type(L, index) == LUA_TUSERDATA && lua_getmetatable(L, index))
    lua_pushliteral(L, "[undefined]");
  else if (type && isFunctions(L, index, *type))
    lua_pushfstring(L, "class %s", type->name);
  else
    lua_pushstring(L, luaL_typename(L, index));
  return lua_tostring(L, -1);
}
int pushReplaced(lua_State* L, const Type& type, int key) { return pushBeside(L, type, ".backup", key); }

}  // namespace engine::script
