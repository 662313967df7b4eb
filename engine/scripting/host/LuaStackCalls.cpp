// The part of LuaStack that pushes and calls step by step: a face over the runtime's objects and numbered functions.
#include <algorithm>

#include "engine/foundation/base/Overloaded.h"
#include "engine/legacy/ValueBox.h"
#include "engine/legacy/__Array.h"
#include "engine/legacy/__String.h"
#include "engine/scripting/host/LuaStack.h"
#include "engine/scripting/runtime/Handler.h"
#include "engine/scripting/runtime/bind.h"

namespace engine {

namespace {

// Every number becomes a __Double, whole ones too.
Ref* boxed(lua_State* L, int index) {  // null for what no object can stand for
  switch (lua_type(L, index)) {
    case LUA_TBOOLEAN:
      return __Bool::create(lua_toboolean(L, index));
    case LUA_TNUMBER:
      return __Double::create(lua_tonumber(L, index));
    case LUA_TSTRING:
      return __String::create(lua_tostring(L, index));
    default:
      Ref* object = nullptr;
      return script::Conv<Ref*>::read(L, index, object) ? object : nullptr;
  }
}

}  // namespace

// Room for 8 values beyond the present top; luaL_checkstack raises a Lua error when the stack
// cannot grow so far.
lua_State* LuaStack::withRoom() {
  luaL_checkstack(state, 8, "too many values");
  return state;
}

// ---- Pushing ----

void LuaStack::pushInteger(int value) { lua_pushinteger(withRoom(), value); }
void LuaStack::pushNumber(float value) { lua_pushnumber(withRoom(), value); }
// Lua's numbers are doubles, exact for whole numbers up to 2^53: 9007199254740993 arrives as
// 9007199254740992.
void LuaStack::pushLong(std::int64_t value) { lua_pushnumber(withRoom(), lua_Number(value)); }
void LuaStack::pushBoolean(bool value) { lua_pushboolean(withRoom(), value); }
void LuaStack::pushString(const char* text) { lua_pushstring(withRoom(), text); }
// Null gives an empty string here, not nil as in pushString, and a negative length counts as 0.
// Zero bytes within the length are kept.
void LuaStack::pushStringWithLength(const char* bytes, int length) {
  lua_pushlstring(withRoom(), bytes ? bytes : "", bytes ? std::size_t(std::max(length, 0)) : 0);
}
void LuaStack::pushNil() { lua_pushnil(withRoom()); }

// The given name is used only if it belongs to a known type whose fits accepts the object.
// Otherwise, and for a null object, the type is plain Ref, so a wrong name cannot pass the object
// off as another class.
void LuaStack::pushRefObject(Ref* object, const char* typeName) {
  const script::Type* named = typeName ? script::typeNamed(typeName) : nullptr;
  const bool fits = object && named && named->fits && named->fits(*object);
  script::pushCounted(withRoom(), object, fits ? *named : script::typeOf<Ref>);
}

// Leaves exactly one value, which the two methods below rely on when they address their table at
// -2. Nested tables come about by recursion, and each level asks for room again.
void LuaStack::pushValue(const LuaValue& value) {
  std::visit(Overloaded{
                 [this](int number) { pushInteger(number); },
                 [this](float number) { pushNumber(number); },
                 [this](bool flag) { pushBoolean(flag); },
                 [this](const std::string& text) { pushString(text.c_str()); },
                 [this](const LuaValueDict& dictionary) { pushValueDict(dictionary); },
                 [this](const LuaValueArray& array) { pushValueArray(array); },
                 [this](const LuaValue::Object& held) { pushRefObject(held.object, held.typeName.c_str()); },
             },
             value.value);
}

void LuaStack::pushValueDict(const LuaValueDict& dictionary) {
  lua_createtable(withRoom(), 0, int(dictionary.size()));
  for (const auto& [key, value] : dictionary) {
    pushValue(value);
    lua_setfield(state, -2, key.c_str());
  }
}

// Places count from 1, as Lua's do: the first value lands at 1.
void LuaStack::pushValueArray(const LuaValueArray& array) {
  lua_createtable(withRoom(), int(array.size()), 0);
  int place = 0;
  for (const LuaValue& value : array) {
    pushValue(value);
    lua_rawseti(state, -2, ++place);
  }
}

// The argument of coroutine.resume may be all that keeps the running coroutine from being collected.
void LuaStack::clearStack() { lua_settop(state, script::insideCall() && lua_isthread(state, 1) ? 1 : 0); }

// ---- Calling ----

bool LuaStack::pushHandlerFunction(int handler) { return script::pushFunction(withRoom(), handler); }

// With two arguments the function lies at -3. If something else lies there, it is popped together
// with the arguments.
int LuaStack::callFunction(int arguments) {
  if (lua_isfunction(state, -arguments - 1)) return script::callFunction(withRoom(), arguments);
  lua_pop(state, arguments + 1);
  return 0;
}

// The reader does not run after an error or for a handler that is gone, so the answer then stays
// 0.
int LuaStack::callHandler(int handler, int arguments) {
  int answer = 0;
  callHandlerWithResultReader(handler, arguments, 1, [&](lua_State* L, int) { answer = script::toAnswer(L, -1); });
  return answer;
}

// Counts down from the top: with three results and a top of 10 it reads places 10, 9 and 8.
int LuaStack::callHandlerCollectResults(int handler, int arguments, int results, __Array& array) {
  return callHandlerWithResultReader(handler, arguments, results, [&](lua_State* L, int count) {
    for (int i = 0; i < count; ++i) array.addObject(boxed(L, lua_gettop(L) - i));
  });
}

// The arguments are already on the stack, so the function has to be moved beneath them. With a top
// of 5 and two arguments, below is 3: the function is pushed at 6 and moved to 4, and the
// arguments shift to 5 and 6. The final lua_settop to 3 removes whatever is left, on every path.
// The reader must therefore copy what it wants to keep.
int LuaStack::callHandlerWithResultReader(int handler, int arguments, int results, const ResultReader& reader) {
  const int below = lua_gettop(state) - arguments;
  results = std::max(results, 0);
  luaL_checkstack(state, results, "too many results");
  // Stays true when the handler is gone: that answers 1, as a call without an error does, though
  // the reader never ran.
  bool good = true;
  if (pushHandlerFunction(handler)) {
    lua_insert(state, below + 1);
    good = script::tryFunction(state, arguments, results);
    if (good && results && reader) reader(state, results);
  }
  lua_settop(state, below);
  return good;
}

bool LuaStack::handleAssert(const char* message) {
  // Outside a script's call no bound function is there to catch the exception, so the caller gets
  // false and deals with the assertion itself.
  if (!script::insideCall()) return false;
  // The function that the script called turns it into a script error.
  throw script::ScriptError(std::string("ASSERT FAILED ON LUA EXECUTE: ") + (message ? message : "unknown"));
}

// ---- Handlers and objects ----

int LuaStack::copyHandler(int handler) {
  // The copy is a second number for the same function, and each number has to be released by
  // itself.
  if (!pushHandlerFunction(handler)) return -1;
  const int copy = script::keepFunction(state, -1);
  lua_pop(state, 1);
  return copy;
}

void LuaStack::releaseHandler(int handler) { script::dropFunction(handler); }

void LuaStack::removeObjectByRefid(Ref* object) {
  // The object is handed on by reference, so this must be called while it still exists.
  if (object) script::ended(*object);
}

}  // namespace engine
