/*
 * Ties engine objects to the userdata that scripts see, so that pushing an object again normally
 * finds the same userdata. attach() comes first: it sets the host state and makes the registry
 * tables that the rest looks into. The push functions create a Box with the object's address, and
 * readObject() gets the address back out of it. ended() and forget() empty the Box, so a script
 * that still has the userdata reads null instead of an old address. The references that a script
 * holds are counted in the Box, apart from the object's own count.
 */
#include "engine/scripting/runtime/object.h"

#include <typeindex>
#include <unordered_map>

#include "engine/foundation/base/log.h"
#include "engine/scripting/runtime/Handler.h"
#include "engine/scripting/runtime/classes.h"
#include "engine/scripting/runtime/holding.h"
#include "engine/scripting/runtime/mistakes.h"

namespace engine::script {

namespace {

std::unordered_map<std::string, Type*> byName, byClass;
std::unordered_map<std::type_index, const Type*> byActualType;

lua_State* host = nullptr;
int counted = 0;  // registry references: Ref::id -> userdata, kept while the object lives;
int loose = 0;    // address -> userdata of an object without count, weak
int rooted = 0;   // the same for those that must stay, see keepFields()

void pushNew(lua_State* L, void* object, const Type& type) {
  new (lua_newuserdata(L, sizeof(Box))) Box{object, &type, &boxMark};
  setMetatable(L, lua_gettop(L));
}

// An object of a C++ class that scripts do not know has the class it was first pushed as. A later push may know a
// better one. Every counted class is a Ref, also one that scripts do not see as such.
void refine(lua_State* L, Box& box, const Type& declared) {
  const bool better = declared.name && (declared.is(*box.type) || box.type == &typeOf<Ref>);
  if (!better || typeOfObject(typeid(*static_cast<Ref*>(box.object)))) return;
  box.type = &declared;
  setMetatable(L, lua_gettop(L));
}

// The fields go while the box still has its address, since keepFields() does nothing for an empty
// box.
void end(lua_State* L) {  // of the object whose userdata is on top, if it has one
  if (Box* box = toBox(L, -1)) {
    lua_pushnil(L);
    setFields(L, lua_gettop(L) - 1);
    box->object = nullptr;
  }
}
Box* boxOf(const Ref& object) {  // stays while the object lives
  if (!host) return nullptr;     // the state is closing and runs its last finalizers
  lua_rawgeti(host, LUA_REGISTRYINDEX, counted);
  lua_rawgeti(host, -1, int(object.objectId));
  Box* box = toBox(host, -1);
  lua_pop(host, 2);
  return box;
}

}  // namespace

const Type* typeNamed(const char* name) {
  auto found = byName.find(name);
  return found == byName.end() ? nullptr : found->second;
}
const Type* typeOfClass(const std::string& name) {
  auto found = byClass.find(name);
  return found == byClass.end() ? nullptr : found->second;
}
// Finds the exact C++ class only, not a base of it; for null the push functions fall back on the
// declared type.
const Type* typeOfObject(const std::type_info& actual) {
  auto found = byActualType.find(actual);
  return found == byActualType.end() ? nullptr : found->second;
}
void addType(Type& type, const std::type_info& actual) {
  const std::string name = type.name;
  // The class is what follows the first dot: "a.B" is also found as "B". Without a dot, npos + 1
  // is 0 and the whole name is taken.
  byActualType[actual] = byName[name] = byClass[name.substr(name.find('.') + 1)] = &type;
}

lua_State* state() { return host; }

void attach(lua_State* L) {
  host = L;
  // The Type objects outlive a state. A null name tells the push functions that scripts do not
  // have the class.
  for (auto& [name, type] : byName) type->name = nullptr;  // of a state before this one
  byName.clear();
  byClass.clear();
  byActualType.clear();
  lua_newtable(L);
  counted = luaL_ref(L, LUA_REGISTRYINDEX);
  lua_newtable(L);
  lua_newtable(L);
  // Weak values: a loose userdata that no script refers to may be collected, and a later push
  // makes a new one.
  lua_pushliteral(L, "v");
  lua_setfield(L, -2, "__mode");
  lua_setmetatable(L, -2);
  loose = luaL_ref(L, LUA_REGISTRYINDEX);
  lua_newtable(L);
  rooted = luaL_ref(L, LUA_REGISTRYINDEX);
  openClasses(L);
  openModule(L);
  openHandlers(L);
}
void detach() { host = nullptr; }

// The count goes down before each release, as a release may set off code that holds objects
// itself: with first 2 and count 4, slot 3 is free for use again before its object is let go, then
// slot 2.
void HoldingArguments::letGo() {
  while (count > first) held[--count]->release();
}

std::vector<RefPtr<Ref>> holdSeenObjects(lua_State* L) {
  std::vector<RefPtr<Ref>> seen;
  lua_rawgeti(L, LUA_REGISTRYINDEX, counted);
  // Each entry has a live object, because ended() empties the box and removes the entry in one go.
  for (lua_pushnil(L); lua_next(L, -2); lua_pop(L, 1)) seen.push_back(static_cast<Ref*>(toBox(L, -1)->object));
  lua_pop(L, 1);
  return seen;
}

void pushCounted(lua_State* L, Ref* object, const Type& declared) {
  if (!object || object->luaId == -1) return lua_pushnil(L);
  lua_rawgeti(L, LUA_REGISTRYINDEX, counted);
  lua_rawgeti(L, -1, int(object->objectId));
  if (Box* box = toBox(L, -1)) {
    if (!box->type->is(declared)) refine(L, *box, declared);
  } else if (const Type* known = typeOfObject(typeid(*object)); known || declared.name) {
    lua_pop(L, 1);
    RefPtr<Ref> kept(object);  // room for the userdata may come from a collection, whose finalizers drop things
    // From here on ended() looks for the userdata. The entry is also in the table before kept lets
    // go, so even if that is the last reference, ended() has something to find.
    object->luaId = int(object->objectId);
    pushNew(L, object, known ? *known : declared);
    lua_pushvalue(L, -1);
    lua_rawseti(L, -3, int(object->objectId));
  }
  // Takes the table out from under the result. For a class without a name that result is the nil
  // found above.
  lua_remove(L, -2);
}

void pushLoose(lua_State* L, void* object, const std::type_info& actual, const Type& declared) {
  const Type* known = typeOfObject(actual);
  const Type& type = known ? *known : declared;
  if (!type.name) return lua_pushnil(L);
  lua_rawgeti(L, LUA_REGISTRYINDEX, loose);
  lua_pushlightuserdata(L, object);
  lua_rawget(L, -2);
  // One address can stand for two types, such as an object and its first member. A userdata of the
  // same or a derived type is used again; otherwise a new one takes its place in the table.
  if (const Box* box = toBox(L, -1); !box || !box->type->is(type)) {
    lua_pop(L, 1);
    pushNew(L, object, type);
    lua_pushlightuserdata(L, object);
    lua_pushvalue(L, -2);
    lua_rawset(L, -4);
  }
  lua_remove(L, -2);
}

void ended(Ref& object) {
  lua_State* L = host;
  // A luaId of 0 means that the object was never pushed, so there is nothing to empty. Room is
  // asked for because this can come at any depth of the stack.
  if (!L || !object.luaId || !lua_checkstack(L, 8)) return;
  lua_rawgeti(L, LUA_REGISTRYINDEX, counted);
  lua_rawgeti(L, -1, object.luaId);
  end(L);
  lua_pushnil(L);
  lua_rawseti(L, -3, object.luaId);
  lua_pop(L, 2);
}

void forget(const void* object) {
  lua_State* L = host;
  if (!L || !lua_checkstack(L, 8)) return;
  lua_rawgeti(L, LUA_REGISTRYINDEX, loose);
  lua_pushlightuserdata(L, const_cast<void*>(object));
  lua_rawget(L, -2);
  // Below the nil lie the userdata and the table, hence -3.
  end(L);
  lua_pushlightuserdata(L, const_cast<void*>(object));
  lua_pushnil(L);
  lua_rawset(L, -4);
  lua_pop(L, 2);
}

void takeOwnership(lua_State* L) {
  Box* box = toBox(L, -1);
  if (!box) return;
  // Set before keepFields(), which then takes the userdata out of the rooted table, so that it can
  // be collected.
  box->owned = true;
  keepFields(L, lua_gettop(L));
}

void keepFields(lua_State* L, int index) {
  const Box& box = *toBox(L, index);
  // Counted objects need no root: their table is strong already. A loose userdata with fields
  // would lose them if it were collected while its object lives on.
  if (!box.object || box.type->fits) return;
  lua_rawgeti(L, LUA_REGISTRYINDEX, rooted);
  lua_pushlightuserdata(L, box.object);
  // The index is used after two pushes, so it must be an absolute one.
  if (box.fields && !box.owned)
    lua_pushvalue(L, index);
  else
    lua_pushnil(L);
  lua_rawset(L, -3);
  lua_pop(L, 1);
}

void retain(Ref& object) {
  if (Box* box = boxOf(object)) {
    ++box->references;
    object.retain();
  }
}
// The running call has a reference of its own to the object (see Call::held), which is taken off:
// a count of 2 is 1 to the script.
unsigned getReferenceCount(Ref& object) { return object.getReferenceCount() - 1; }
void give(Ref& object) {
  if (Box* box = boxOf(object))
    ++box->references;
  else
    object.release();
}
void release(Ref& object) {
  Box* box = boxOf(object);
  if (!box || box->references == 0) return log("release: the script holds no reference to this object");
  // Counted down first: the release may end the object, and with its table entry goes what keeps
  // the box alive.
  --box->references;
  object.release();
}

Box* boxOfTable(lua_State* L, int index) {
  if (!lua_istable(L, index)) return nullptr;
  lua_getfield(L, index, ".c_instance");
  Box* box = toBox(L, -1);
  lua_pop(L, 1);
  return box;  // the table keeps it
}

bool readObject(lua_State* L, int index, const Type& type, void*& object) {
  object = nullptr;
  if (!lua_isnil(L, index)) {
    const Box* box = findBox(L, index);
    // False means an argument of the wrong kind. Nil and an object that has ended are reported
    // instead, and the function still gets its call, with null.
    if (!box || !box->type->is(type)) return false;
    object = box->object;
    if (object && type.fits) HoldingArguments::hold(*static_cast<Ref*>(object));
  }
  if (!object) tellOfNoObject(L);
  return true;
}

}  // namespace engine::script
