// Engine objects as scripts hold them. An object has one userdata for its whole life: pushed again it is the same
// value, with the fields that scripts stored on it. When the object ends, its userdata turns empty, whoever holds it.
// Tables of functions need nothing from here but TopOf; Conv<Node*> in convert.h reads and pushes objects.
#pragma once
#include <lua.hpp>
#include <string>
#include <typeinfo>

#include "engine/foundation/base/Ref.h"

namespace engine::script {

struct Type {                  // a script class
  const char* name = nullptr;  // "cc.Node"; null while the class is not bound
  const char* module = "";     // its word in messages: "ui_" for ccui
  int depth = 0;
  const Type* line[16] = {};         // the ancestors and, at `depth`, the class: "is a" is one comparison
  bool (*fits)(Ref&) = nullptr;      // whether an object has the C++ class; null for classes without count
  void (*destroy)(void*) = nullptr;  // ends an object that scripts own; null for all that are counted
  bool hasProperties = false;        // see classes.cpp
  int functions = 0, metatable = 0, metatableWithFields = 0;  // registry references, see classes.cpp

  bool is(const Type& other) const { return line[other.depth] == &other; }
};
template <class T>
inline Type typeOf{};
const Type* typeNamed(const char* name);                 // null for a class that is not bound
const Type* typeOfClass(const std::string& name);        // "Node", whatever the module; of several the last one
const Type* typeOfObject(const std::type_info& actual);  // null for a C++ class that scripts do not know
void addType(Type& type, const std::type_info& actual);

// A pointer to an object of several bases differs from base to base. Scripts keep the one to the top of its family:
// Ref, unless a class without count names another:
//   template <> struct engine::script::TopOf<Device> { using type = Device; };
template <class T>
struct TopOf {
  using type = Ref;
};
template <class T>
T* fromTop(void* object) {
  return static_cast<T*>(static_cast<typename TopOf<T>::type*>(object));
}

struct Box {     // the userdata
  void* object;  // the top of the family; null once the object has ended
  const Type* type;
  const void* mark;     // &boxMark: no other library's userdata has it
  int references = 0;   // that scripts took with retain()
  bool fields = false;  // the userdata's environment holds fields of its own
  bool owned = false;   // ends with its userdata, if its class can destroy
};
inline constexpr char boxMark = 0;

inline Box* toBox(lua_State* L, int index) {  // null for all that is not an engine object
  auto box = static_cast<Box*>(lua_touserdata(L, index));
  return box && lua_objlen(L, index) == sizeof(Box) && box->mark == &boxMark ? box : nullptr;
}
Box* boxOfTable(lua_State* L, int index);  // of a table that stands for an object
inline Box* findBox(lua_State* L, int index) {
  Box* box = toBox(L, index);
  return box ? box : boxOfTable(L, index);
}

// ---- The state ----

void attach(lua_State* L);  // before the first class; L is the main thread of the state
void detach();              // before the state closes: what ends later leaves scripts alone
lua_State* state();         // the main thread; null when there is none

// ---- Objects ----

void pushCounted(lua_State* L, Ref* object, const Type& declared);
void pushLoose(lua_State* L, void* object, const std::type_info& actual, const Type& declared);
bool readObject(lua_State* L, int index, const Type& type, void*& object);  // nil reads as null

void retain(Ref& object);  // for scripts, which cannot release more than they took
void release(Ref& object);
unsigned getReferenceCount(Ref& object);  // without the one that a running call holds

void give(Ref& object);  // hands the caller's reference over to scripts

void ended(Ref& object);           // Ref reports its end through the script engine
void takeOwnership(lua_State* L);  // the uncounted object on top ends with its userdata
void forget(const void* object);   // and whoever ends an object without count says so here

}  // namespace engine::script
