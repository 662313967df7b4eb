/*
 * Turns rows of native functions into Lua closures and runs them when a script calls one. add()
 * gives each closure a Bound; enter() reads it, tries the row's forms that take this number of
 * arguments and returns the results of the first that fits. If none fits, the call passes to the
 * function the row replaced or to refuse(), which words the complaint as the row asks. Plain
 * functions share this path, because enterPlain() fills the object's slot.
 */
#include "engine/scripting/runtime/bind.h"

#include <algorithm>
#include <cstring>
#include <map>
#include <string>

#include "engine/foundation/base/tellMistake.h"
#include "engine/scripting/runtime/errors.h"
#include "engine/scripting/runtime/holding.h"
#include "engine/scripting/runtime/mistakes.h"

namespace engine::script {

namespace {

// Lives in a Lua userdata and only refers to its row and type, so both must outlive the state.
// `replaced` stays valid because upvalue 2 keeps the older function alive, and that function keeps
// its own Bound.
struct Bound {  // upvalue 1 of every function; 2: the function it replaced
  const Row& row;
  const Type& type;
  const Bound* replaced;  // null for none
};

// A map never moves its entries, so the references in each Bound and the names taken from the keys
// stay valid as tables are added.
std::map<std::string, Type> tables;  // stand for a class where functions have none; kept for every later state

const char* lastWord(const char* name) {  // "Node" of "cc.Node"
  const char* dot = std::strchr(name, '.');
  return dot ? dot + 1 : name;
}

int describe(const Call& call, int argument) {  // 0: the object
  const auto& [L, row, type, count, held] = call;
  const std::string found = pushTypeName(L, argument + 1);
  lua_pop(L, 1);
  // In methods the object counts too: their first argument is reported as #2, that of a plain
  // function as #1.
  return luaL_error(L, "error in function '%s'.\n     argument #%d is '%s'; '%s' expected.\n",
                    row.spoken ? row.spoken : row.name, argument + (type.depth != plainDepth), found.c_str(),
                    argument ? row.kind(argument) : type.name);
}

// bad: the argument that does not convert, or 0 when no form takes so many.
int refuse(const Call& call, int bad) {
  const auto& [L, row, type, count, held] = call;
  lua_settop(L, count + 1);  // without what a failed conversion left: argumentTypes() reads the rest
  // With a wrong count, the first missing or surplus argument is blamed: where at most 2 are
  // taken, one given blames 2 and three given blame 3.
  if (row.badArgument == Row::Described) return describe(call, bad ? bad : std::min(count, row.forms[0].most) + 1);
  if (row.badArgument == Row::Silent && bad) {
    lua_Debug function = {};
    lua_getstack(L, 0, &function);
    tellMistake(row.name + (" did nothing, as an argument is of the wrong kind" + argumentTypes(L, function)));
    return 0;
  }

  const bool constructor = row.badArgument == Row::Named && !std::strcmp(row.name, "new");
  const char* className = lastWord(type.name);
  // Without a spoken name, "getTag" of "cc.Node" is "cc.Node:getTag", and its "new" in a Named row
  // is "cc.Node:Node".
  const std::string name =
      row.spoken ? row.spoken : std::string(type.name) + ":" + (constructor ? className : row.name);
  if (row.badArgument == Row::Named && bad) {
    const char* function = constructor ? "constructor" : std::strchr(name.c_str(), ':') + 1;
    return luaL_error(L, "invalid arguments in function 'lua_engine_%s%s_%s'", type.module, className, function);
  }
  if (!std::strstr(row.message, "%s")) return luaL_error(L, row.message, count, row.expected);
  return luaL_error(L, row.message, name.c_str(), count, row.expected);
}

int enter(lua_State* L, const Bound& bound) {
  const auto& [row, type, replaced] = bound;
  const Call call{L, row, type, lua_gettop(L) - 1};
  const bool hasDot = lua_isstring(L, 1);  // as in cc.Sprite.create('ball.png'): a colon puts the class there
  int bad = 0;
  try {
    for (const Form& form : row.forms) {
      if (call.count < form.least || call.count > form.most) continue;
      // Zero or more is the number of results; -2 means that argument 2 does not convert, and the
      // next form gets its turn. The last form tried decides which argument is blamed.
      const int results = form.run(call);
      if (results >= 0) {
        if (hasDot)
          tellMistake(row.name + std::string(" lost its first argument: it was called with a dot, not a colon"));
        return results;
      }
      bad = -results;
    }
  } catch (WrongCount) {
    // Thrown from within a form, a wrong count or argument ends the search at once: neither
    // another form nor the replaced function is tried.
    return refuse(call, 0);
  } catch (WrongArgument wrong) {
    return refuse(call, wrong.number);
  } catch (const ScriptError& error) {
    return luaL_error(L, "%s", error.what());
  } catch (const std::exception& error) {  // script errors are no std::exception and pass
    return luaL_error(L, "%s:%s: %s", type.name, row.name, error.what());
  }
  if (row.badArgument != Row::HandedOn || !replaced) return refuse(call, bad);
  lua_settop(L, call.count + 1);  // without what a failed conversion left
  return enter(L, *replaced);     // no call, so that its errors still name the line of the script
}
int enter(lua_State* L) {  // the one native function behind every row
  const HoldingArguments holding(L);
  return enter(L, *static_cast<const Bound*>(lua_touserdata(L, lua_upvalueindex(1))));
}
int enterPlain(lua_State* L) {  // an empty place for the object that there is not
  lua_pushnil(L);
  lua_insert(L, 1);
  return enter(L);
}

void add(lua_State* L, const Type& type, std::span<const Row> rows, lua_CFunction entry) {  // to the table on top
  for (const Row& row : rows) {
    lua_pushstring(L, row.name);
    auto* bound = new (lua_newuserdata(L, sizeof(Bound))) Bound{row, type, nullptr};
    lua_pushvalue(L, -2);
    lua_rawget(L, -4);
    // Only a closure with the same entry is known to hold a Bound in upvalue 1. Anything else,
    // such as a script's function or nil, becomes upvalue 2 but is not called from here.
    if (lua_tocfunction(L, -1) == entry && lua_getupvalue(L, -1, 1)) {
      bound->replaced = static_cast<const Bound*>(lua_touserdata(L, -1));
      lua_pop(L, 1);
    }
    lua_pushcclosure(L, entry, 2);
    lua_rawset(L, -3);
  }
  // The caller's table goes too, so whoever still needs it pushes a copy first.
  lua_pop(L, 1);
}
void bindFunctions(lua_State* L, const char* name, std::span<const Row> rows, int depth, lua_CFunction entry) {
  // A name bound again keeps its entry, so functions bound earlier still refer to the same Type.
  const auto entryOfTable = tables.try_emplace(name).first;
  Type& type = entryOfTable->second;
  type.name = entryOfTable->first.c_str();
  type.depth = depth;
  if (*name)
    luaL_findtable(L, LUA_GLOBALSINDEX, name, int(rows.size()));
  else
    lua_pushvalue(L, LUA_GLOBALSINDEX);
  add(L, type, rows, entry);
  if (witness) witness->rows(type, rows);
}

}  // namespace

void* Call::self() const {
  const Box* box = findBox(L, 1);
  if (box && box->object && box->type->is(type)) {
    // An object whose type sets `fits` is a Ref. It is retained so that nothing the call sets off
    // can free it under the method.
    if (box->type->fits) {
      held = static_cast<Ref*>(box->object);
      held->retain();
    }
    return box->object;
  }
  // A box of the right type whose object is gone is no wrong argument, so it gets the message
  // below.
  if (row.badArgument == Row::Described && !lua_isnil(L, 1) && !(box && box->type->is(type))) describe(*this, 0);
  luaL_error(L, "invalid 'self' in function '%s'", row.name);
  return nullptr;
}

void tellOfNoFunction(const Call& call, int index) {
  const std::string found = pushTypeName(call.L, index);
  lua_pop(call.L, 1);
  tellMistake(call.row.name + (" got " + found + " in place of a function"));
}

void addRows(lua_State* L, const Type& type, std::span<const Row> rows) {
  if (type.name) {
    lua_rawgeti(L, LUA_REGISTRYINDEX, type.functions);
    add(L, type, rows, enter);
    if (witness) witness->rows(type, rows);
  }
}
void addProperties(lua_State* L, Type& type, std::span<const Property> properties) {
  if (!type.name) return;
  lua_rawgeti(L, LUA_REGISTRYINDEX, type.functions);
  const int functions = lua_gettop(L);
  for (const auto& [kind, row] : {std::pair(".get", &Property::get), std::pair(".set", &Property::set)}) {
    // Made anew each time, so a second call for the same type would replace its earlier
    // properties: they belong in one call.
    lua_newtable(L);
    for (const Property& property : properties)
      if (!(property.*row).forms.empty()) {
        lua_pushvalue(L, -1);
        add(L, type, {&(property.*row), 1}, enter);
      }
    lua_pushstring(L, kind);
    lua_insert(L, -2);
    lua_rawset(L, functions);
  }
  lua_pop(L, 1);
  showProperties(L, type);
  if (witness) witness->properties(type, properties);
}

std::string argumentTypes(lua_State* L, lua_Debug& call) {
  lua_getinfo(L, "nf", &call);
  const lua_CFunction function = lua_tocfunction(L, -1);
  lua_pop(L, 1);
  const bool isPlain = function == enterPlain;  // which puts an empty place in front
  if (!isPlain && function != lua_CFunction(enter)) return "";
  const int top = lua_gettop(L);  // what lies above it would count as arguments of a function that still runs
  std::string types;
  // For a native function, Lua gives its stack slots as locals, so a method's object is listed
  // first.
  for (int i = isPlain ? 2 : 1; lua_getlocal(L, &call, i); ++i) {
    types += types.empty() ? "" : ", ";
    types += pushTypeName(L, top + 1);
    if (const Box* box = toBox(L, top + 1); box && !box->object) types += " that is gone: nothing held it";
    lua_settop(L, top);
  }
  // Lua says "method" for a call with a colon and "field" for one with a dot.
  const bool hasDot = !isPlain && !std::strcmp(call.namewhat, "field");
  return " (" + types + ")" + (hasDot ? ", called with a dot, not a colon" : "");
}

void bindTable(lua_State* L, const char* name, std::span<const Row> rows) { bindFunctions(L, name, rows, 0, enter); }
void bindPlain(lua_State* L, const char* name, std::span<const Row> rows) {
  bindFunctions(L, name, rows, plainDepth, enterPlain);
}

}  // namespace engine::script
