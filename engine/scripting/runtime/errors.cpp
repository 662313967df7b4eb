#include "engine/scripting/runtime/errors.h"

#include <bit>
#include <cstring>
#include <string>

#include "engine/foundation/base/log.h"
#include "engine/foundation/base/tellMistake.h"
#include "engine/scripting/runtime/Handler.h"
#include "engine/scripting/runtime/bind.h"

namespace engine::script {

namespace {

unsigned errors = 0;

// What fails in every frame is one line now and then, or its first time would soon be out of sight.
void tell(const std::string& text) {
  const unsigned times = timesTold(text);
  if (times == 1)
    log("%s", text.c_str());
  else if (std::has_single_bit(times))
    log("%s (%u times by now)", text.substr(0, text.find('\n')).c_str(), times);
}

std::string describe(const lua_Debug& call) {
  const std::string place = placeOf(call), what = call.what;
  if (*call.namewhat) return place + " in function '" + call.name + "'";
  if (what == "main") return place + " in main chunk";
  if (what == "Lua") return place + " in function <" + wholeName(call) + ":" + std::to_string(call.linedefined) + ">";
  return place + " ?";
}

// As debug.traceback writes it from a level on, but with whole names, also at the start of the message.
std::string withTraceback(lua_State* L, std::string message, int first) {
  constexpr int innermost = 12, outermost = 10;  // of an endless recursion
  std::string calls;
  bool placed = false;
  lua_Debug call, later;
  for (int level = first; lua_getstack(L, level, &call); ++level) {
    if (level > innermost && lua_getstack(L, level + outermost, &later)) {
      if (level == innermost + 1) calls += "\n\t...";
      continue;
    }
    lua_getinfo(L, "Snl", &call);
    calls += "\n\t" + describe(call);
    if (level == first) calls += argumentTypes(L, call);  // of what failed
    if (!placed && message.starts_with(std::string(call.short_src) + ":" + std::to_string(call.currentline) + ":")) {
      message.replace(0, std::strlen(call.short_src), wholeName(call));
      placed = true;
    }
  }
  return calls.empty() ? message : message + "\nstack traceback:" + calls;
}

}  // namespace

// Between it and the engine may lie functions of Lua, such as pcall. Those have the line -1, and compiled scripts
// without line numbers the line 0.
lua_Debug callingScript(lua_State* L) {
  lua_Debug call = {};
  for (int level = 0; lua_getstack(L, level, &call); ++level) {
    lua_getinfo(L, "Sl", &call);
    if (call.currentline >= 0) return call;
  }
  return {};
}

// Lua cuts long names; of a path all matters. There is no source where no script runs.
std::string wholeName(const lua_Debug& call) {
  return call.source && *call.source == '@' ? call.source + 1 : call.short_src;
}

std::string placeOf(const lua_Debug& call) {
  return wholeName(call) + ":" + (call.currentline > 0 ? std::to_string(call.currentline) + ":" : "");
}

void tellError(lua_State* L, const std::string& message, int level) {
  ++errors;
  tell(withTraceback(L, message, level));
}

int reportError(lua_State* L) {
  lua_settop(L, 1);
  if (lua_isstring(L, 1))
    lua_pushvalue(L, 1);
  else
    lua_pushfstring(L, "an error that is no text but a %s", luaL_typename(L, 1));
  tellError(L, lua_tostring(L, 2), 1);
  pushGlobal(L, "__G__TRACKBACK__");
  lua_pushvalue(L, 1);
  // An error in there would come back to this function, again and again.
  if (lua_isfunction(L, -2) && lua_pcall(L, 1, 0, 0)) {
    const char* text = lua_tostring(L, -1);
    tell(std::string("error in __G__TRACKBACK__: ") + (text ? text : "no text"));
  }
  lua_settop(L, 1);
  return 1;
}

int reportFullMemory(lua_State* L) {
  lua_gc(L, LUA_GCCOLLECT, 0);  // telling takes memory, too, and so does the game as it goes on
  lua_pushliteral(L, "not enough memory");
  return reportError(L);
}

unsigned errorCount() { return errors; }

// ---- Finalizers ----

namespace {

int finalize(lua_State* L) {  // (proxy); upvalue 1: the script's finalizer
  lua_pushvalue(L, lua_upvalueindex(1));
  lua_insert(L, 1);
  tryFunction(L, 1, 0);
  return 0;
}

int setInMetatable(lua_State* L) {  // (what stands for the metatable, key, value); upvalue 1: the metatable
  if (lua_isfunction(L, 3) && lua_type(L, 2) == LUA_TSTRING && !std::strcmp(lua_tostring(L, 2), "__gc"))
    lua_pushcclosure(L, finalize, 1);
  lua_rawset(L, lua_upvalueindex(1));
  return 0;
}

int newProxy(lua_State* L) {  // upvalue 1: Lua's own function
  lua_pushvalue(L, lua_upvalueindex(1));
  lua_insert(L, 1);
  lua_call(L, lua_gettop(L) - 1, 1);
  if (!lua_getmetatable(L, 1)) return 1;
  lua_getfield(L, 2, "__metatable");
  if (lua_isnil(L, 3)) {  // else it is that of another proxy
    // Scripts get a table that stays empty in its place, so that each assignment is seen, also the second one to a key.
    lua_newtable(L);
    lua_createtable(L, 0, 2);
    lua_pushvalue(L, 2);
    lua_setfield(L, -2, "__index");
    lua_pushvalue(L, 2);
    lua_pushcclosure(L, setInMetatable, 1);
    lua_setfield(L, -2, "__newindex");
    lua_setmetatable(L, -2);
    lua_setfield(L, 2, "__metatable");
  }
  lua_settop(L, 1);
  return 1;
}

}  // namespace

void catchErrorsOfFinalizers(lua_State* L) {
  lua_getglobal(L, "newproxy");
  lua_pushcclosure(L, newProxy, 1);
  lua_setglobal(L, "newproxy");
}

}  // namespace engine::script
