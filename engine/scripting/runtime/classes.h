// Script classes. `cc.Node` is a table of its own; its functions lie in another one, which getmetatable answers for the
// class and for its objects. What a script replaces on a class is replaced at once for every object and every derived
// class, and `getmetatable(node).setName` is the function that `node:setName` calls.
#pragma once
#include "engine/scripting/runtime/object.h"

namespace engine::script {

void openClasses(lua_State* L);  // once for each state, before the first class
void openModule(lua_State* L);   // tolua, in tolua.cpp

// Makes the tables of a class. Expects its base, if there is one, to be declared.
void declare(lua_State* L, Type& type, const std::type_info& actual, const char* name, const char* base);

void showProperties(lua_State* L, Type& type);  // its functions hold the tables ".get" and ".set"

template <class T>
bool fits(Ref& object) {
  return std::is_same_v<T, Ref> || dynamic_cast<T*>(&object);
}

void setMetatable(lua_State* L, int index);  // of an object, by its class and whether it has fields
void setFields(lua_State* L, int index);     // pops a table, the object's own fields, or nil for none
// Fields stay as long as the object. So the userdata of one without count stays when it has some, unless scripts own
// it: then it ends with its last variable. For who changes either.
void keepFields(lua_State* L, int index);

const Type* typeOfValue(lua_State* L, int index);           // an object, a class table or its functions; or null
const char* pushTypeName(lua_State* L, int index);          // "cc.Node", "class cc.Node", "number", "[no object]" ...
int pushReplaced(lua_State* L, const Type& type, int key);  // the engine's function that scripts replaced, or nothing

}  // namespace engine::script
