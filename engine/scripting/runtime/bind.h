// A class that scripts use is a constant table of one-line rows, creators first, then in the order of its header:
//   constexpr Row node[] = {
//     st<&Node::create>("create"),
//     fn<&Node::getTag>("getTag"),
//   };
//   bindClass<Node>(L, "cc.Node", "cc.Ref", node);  // after its base
// One native function stands behind all rows and holds every rule and message: enter() in bind.cpp.
//
// These words make rows. F is a function, or a lambda whose first parameter is the object.
//   fn<&Node::getTag>("getTag")            a method
//   st<&Node::create>("create")            a static function
//   ctor<EventKeyboard, KeyCode, bool>()   `new`
//   over<F, F>("addChild", 3)              several methods of one name; the message about a wrong count names 3
//   stOver<F, F>("create", 2)              several static functions of one name
// With fn<F, true> the last argument may be left out, and is true then; so with st, quiet and told.
// Functions that were made for scripts differ in what a wrong argument does:
//   own<F, F>("create", 2)                 it ends the call, and only the log tells
//   quiet<&AABB::set>("set")               the same, for a single method
//   told<&GL::clear>("clear")              it is an error that describes the argument
//   before<F>("create")                    the call goes on to the row of that name which this one replaced
// Properties are for addProperties:
//   var<&AudioProfile::maxInstances>("maxInstances")
//   computed<&Request::getStatus>("status")  and with a second function to write it
//
// In place of F:
//   as<void(Node*, int)>(&Node::addChild)  one of several functions of that name
//   with<F, true>                          the last argument may be left out, where F is one of several
//   needs<F>                               nil in place of an object is a wrong argument
//   orNil<F>                               nil in place of an object has a meaning
// Behind a row:
//   .says("cc.Touch:getID")                its name in messages, where they use another one
//   .takes("(points, count)")              for the reference, where the types tell too little
#pragma once
#include <span>
#include <stdexcept>

#include "engine/foundation/base/make.h"
#include "engine/scripting/runtime/classes.h"
#include "engine/scripting/runtime/form.h"

namespace engine::script {

struct Row {
  const char* name;
  std::span<const Form> forms;  // tried in order
  int expected;                 // the count that the message names
  const char* message;          // about a wrong count; from wrongCount, or a text of its own
  enum {                        // an argument that does not convert ...
    Named,                      // is an error that names the function
    AsCount,                    // is reported as a wrong count
    Silent,                     // ends the call without an error
    Described,                  // is an error that describes it; so is a wrong count
    HandedOn,                   // goes to the function that this row replaced; so does a wrong count
  } badArgument;
  const char* spoken = nullptr;                 // what says() gives
  const char* (*kind)(int argument) = nullptr;  // what a Described function expects
  const char* usage = nullptr;                  // what takes() gives

  constexpr Row says(const char* name) const {
    Row row = *this;
    row.spoken = name;
    return row;
  }
  constexpr Row takes(const char* words) const {
    Row row = *this;
    row.usage = words;
    return row;
  }
};

// Name, count and expected count. Scripts may compare these texts, so they stay as different as they are.
namespace wrongCount {
inline constexpr const char* usual = "%s has wrong number of arguments: %d, was expecting %d\n";
inline constexpr const char* ofMethods = "%s has wrong number of arguments: %d, was expecting %d \n";
inline constexpr const char* ofStatics = "%s has wrong number of arguments: %d, was expecting %d\n ";
inline constexpr const char* ofStaticForms = "%s has wrong number of arguments: %d, was expecting %d";
inline constexpr const char* indented = " %s has wrong number of arguments: %d, was expecting %d\n";
}  // namespace wrongCount

// Thrown in a row, it reaches the script as an error with this very text; other exceptions have the function in front.
struct ScriptError : std::runtime_error {
  using runtime_error::runtime_error;
};
struct WrongCount {};   // thrown in a row, it is reported as a wrong count of arguments
struct WrongArgument {  // and this one as an argument that does not convert
  int number;
};

// ---- Functions in rows ----

template <class S, class C>
constexpr auto as(S C::*f) {
  return f;
}
template <class S>
constexpr auto as(S* f) {
  return f;
}

template <auto F, auto... Last>
constexpr const Form* with = &CallerOf<F>::template form<Care::Usual, plain<F>(), Last...>;
template <auto F, auto... Last>
constexpr const Form* needs = &CallerOf<F>::template form<Care::NoNil, plain<F>(), Last...>;

template <auto F, auto... Last>
constexpr Form form = *with<F, Last...>;
template <const Form* F>
constexpr Form form<F> = *F;
template <auto... F>
constexpr Form forms[] = {form<F>...};
template <auto F, auto... Last>
constexpr Form single[] = {form<F, Last...>};

// ---- Rows ----

template <auto F, auto... Last>
constexpr Row fn(const char* name) {
  return {name, single<F, Last...>, form<F, Last...>.least, wrongCount::ofMethods, Row::Named};
}
template <auto F, auto... Last>
constexpr Row st(const char* name) {
  return {name, single<F, Last...>, form<F, Last...>.least, wrongCount::ofStatics, Row::Named};
}
template <auto... F>
constexpr Row over(const char* name, int expected) {
  return {name, forms<F...>, expected, wrongCount::ofMethods, Row::AsCount};
}
template <auto... F>
constexpr Row stOver(const char* name, int expected) {
  return {name, forms<F...>, expected, wrongCount::ofStaticForms, Row::AsCount};
}

template <class T>
struct Owned {  // an object without count that ends with its userdata
  T* object;
};
template <class T>
struct Conv<Owned<T>> {
  static void push(lua_State* L, const Owned<T>& value) {
    typeOf<T>.destroy = [](void* object) { delete fromTop<T>(object); };
    Conv<T*>::push(L, value.object);
    takeOwnership(L);
  }
};

template <class T, class... A>
auto construct(A... a) {
  auto object = new T(static_cast<A&&>(a)...);
  if constexpr (std::is_base_of_v<Ref, T>)
    return autoreleased(object);
  else
    return Owned<T>{object};
}
template <class T, class... A>
constexpr Row ctor() {
  return {"new", single<construct<T, A...>>, int(sizeof...(A)), wrongCount::ofMethods, Row::Named};
}

template <auto... F>
constexpr Row own(const char* name, const char* message, int expected) {
  return {name, forms<F...>, expected, message, Row::Silent};
}
template <auto... F>
constexpr Row own(const char* name, int expected) {
  return own<F...>(name, wrongCount::usual, expected);
}
template <auto F, auto... Last>
constexpr Row quiet(const char* name) {
  return {name, single<F, Last...>, form<F, Last...>.least, wrongCount::ofMethods, Row::Silent};
}
template <auto F, auto... Last>
constexpr Row told(const char* name) {
  constexpr const Form* form = &CallerOf<F>::template form<Care::Tell, plain<F>(), Last...>;
  return {name, single<form>, 0, "", Row::Described, nullptr, CallerOf<F>::kind};
}
template <auto... F>
constexpr Row before(const char* name) {
  return {name, forms<F...>, 0, "", Row::HandedOn};
}

// ---- Properties: object.name reads, object.name = value writes ----

struct Property {
  Row get, set;  // without forms: scripts cannot write it, and store a field of their own instead
};
template <auto Field>
struct FieldOf;
template <class C, class V, V C::*Field>
struct FieldOf<Field> {
  static V get(C& self) { return self.*Field; }
  static void set(C& self, const V& value) { self.*Field = value; }
};

template <auto Field>
constexpr Property var(const char* name) {
  return {fn<&FieldOf<Field>::get>(name), fn<&FieldOf<Field>::set>(name)};
}
template <auto Get>
constexpr Property computed(const char* name) {
  return {fn<Get>(name), {name, {}, 0, "", Row::Silent}};
}
template <auto Get, auto Set>
constexpr Property computed(const char* name) {
  return {fn<Get>(name), fn<Set>(name)};
}

// ---- Binding ----

// Hears of all that is bound, in order: tools/reference writes the manual from it. A game has none.
struct Witness {
  virtual void subject(const char* page) = 0;
  virtual void declared(const Type& type, const std::type_info& actual) = 0;
  virtual void rows(const Type& type, std::span<const Row> rows) = 0;
  virtual void properties(const Type& type, std::span<const Property> properties) = 0;
};
inline Witness* witness = nullptr;
inline constexpr int plainDepth = -1;  // of a table whose functions are called with a dot

void addRows(lua_State* L, const Type& type, std::span<const Row> rows);  // to a class; nothing if it is not bound
void addProperties(lua_State* L, Type& type, std::span<const Property> properties);  // before derived classes are bound
void bindTable(lua_State* L, const char* name, std::span<const Row> rows);  // cc.utils:findChildren(node, "name")
void bindPlain(lua_State* L, const char* name, std::span<const Row> rows);  // gl.clear(0); "" for global functions

// What a bound function was given, as " (cc.Sprite, nil, number)", and whether a dot stood in place of the colon;
// nothing for any other function. For the call that has just failed: others may have more on their stack. An object of
// a list that was read follows the list.
std::string argumentTypes(lua_State* L, lua_Debug& call);

template <class T>
void bindClass(lua_State* L, const char* name, const char* base, std::span<const Row> rows, const char* module = "") {
  typeOf<T>.module = module;
  if constexpr (std::is_same_v<typename TopOf<T>::type, Ref>) typeOf<T>.fits = fits<T>;
  declare(L, typeOf<T>, typeid(T), name, base);
  if (witness) witness->declared(typeOf<T>, typeid(T));
  addRows(L, typeOf<T>, rows);
}

}  // namespace engine::script
