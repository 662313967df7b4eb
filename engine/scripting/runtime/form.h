// Turns a C++ function into a form: code that reads the arguments of a script's call, calls, and pushes the results.
// Function authors need of this file only the parameter types Any and Rest, and the result types std::tuple, for
// several results, and std::optional, for perhaps none. Everything here is compiled for each bound function, so it is
// kept thin.
#pragma once
#include <climits>
#include <optional>
#include <tuple>
#include "engine/scripting/runtime/convert.h"
#include "engine/scripting/runtime/holding.h"

namespace engine::script {

struct Row;
struct Call {  // a call of a row by a script
  lua_State* L;
  const Row& row;
  const Type& type;
  int count;  // of arguments; they start at value 2
  mutable Ref* held = nullptr;
  // Value 1, alive until the call is over; a script error unless it is a live object of the class.
  void* self() const;
  ~Call() {
    if (held) held->release();
  }
};
void tellOfNoFunction(const Call& call, int index);  // a callback that is none
struct Form {
  int (*run)(const Call&);          // the number of results; negative: an argument does not convert
  int least, most;                  // argument counts
  const std::type_info* signature;  // for the reference: result(class or void*, arguments...)
};

// ---- Parameters beside the C++ types ----

struct Any {};  // an argument that is counted, not examined
struct Nil {};  // in place of a callback, or of an object whose class scripts do not have
struct Rest {   // this argument and all that follow, perhaps none: values first to last
  lua_State* L;
  int first, last;
};
struct Some : Rest {};  // the same, but one at least

// Takes whatever comes: what is no number is 0, what is no text is empty, what is neither nil nor false is true.
template <class T>
struct Lax {
  T value;
  operator const T&() const { return value; }
};

// An object in whose place nil has a meaning, such as "none any more".
template <class T>
struct OrNil {
  T* object = nullptr;
  operator T*() const { return object; }
};

template <>
struct Conv<Any> {
  static bool read(lua_State*, int, Any&) { return true; }
};
template <>
struct Conv<Nil> {
  static bool read(lua_State* L, int index, Nil&) { return lua_isnil(L, index); }
  static void push(lua_State* L, Nil) { lua_pushnil(L); }
};
template <>
struct Conv<Rest> {
  static bool read(lua_State* L, int index, Rest& to) {
    to = {L, index, lua_gettop(L)};
    return true;
  }
};
template <>
struct Conv<Some> : Conv<Rest> {};
template <class T>
struct Conv<Lax<T>> {
  static bool read(lua_State* L, int index, Lax<T>& to) {
    if constexpr (std::is_same_v<T, bool>)
      to.value = lua_toboolean(L, index);
    else if (!Conv<T>::read(L, index, to.value))
      to.value = T{};
    return true;
  }
};

template <class T>
struct Conv<OrNil<T>> {
  static bool read(lua_State* L, int index, OrNil<T>& to) {
    return lua_isnil(L, index) || Conv<T*>::read(L, index, to.object);
  }
};

// ---- Results ----

template <class T>
constexpr bool severalResults = false;  // then push answers how many
template <class T>
constexpr bool severalResults<std::optional<T>> = true;
template <class... T>
constexpr bool severalResults<std::tuple<T...>> = true;
template <class T>
struct Conv<std::optional<T>> {
  static int push(lua_State* L, const std::optional<T>& value) {
    if (!value) return 0;
    Conv<T>::push(L, *value);
    return 1;
  }
};
template <class... T>
struct Conv<std::tuple<T...>> {
  static int push(lua_State* L, const std::tuple<T...>& values) {
    std::apply([&](const T&... value) { (Conv<T>::push(L, value), ...); }, values);
    return sizeof...(T);
  }
};

template <class T>
const char* kindOf() {  // how messages call what a parameter takes
  if constexpr (std::is_same_v<T, bool>)
    return "boolean";
  else if constexpr (std::is_arithmetic_v<T> || std::is_enum_v<T>)
    return "number";
  else if constexpr (std::is_convertible_v<T, std::string>)
    return "string";
  else if constexpr (std::is_pointer_v<T>)
    return typeOf<std::remove_cv_t<std::remove_pointer_t<T>>>.name;
  else if constexpr (requires { T::kind; })
    return T::kind;
  else
    return "table";
}

inline constexpr struct None {
} none;  // the default of a last argument: the empty value of its type

template <class T>
constexpr bool isHandler = requires {
  T::kind;
};
template <class T>
bool filled(const T& value) {  // whether a handler has a function
  if constexpr (isHandler<T>)
    return bool(value);
  else
    return true;
}

enum class Care { Usual, NoNil, Tell };  // NoNil: objects are required; Tell: run answers -n for argument n

// C: the class of the object, or void. Last: the defaults of the last arguments.
template <class R, class C, class... A>
class Caller {
  static constexpr int size = sizeof...(A);

  template <Care Way, auto F, auto... Last>
  static int run(const Call& call) {
    const int results = [&]<size_t... I>(std::index_sequence<I...>) {
      return convert<Way, sizeof...(Last) != 0, F>(call,
                                                   start<std::decay_t<A>, I + sizeof...(Last) - size, Last...>()...);
    }
    (std::index_sequence_for<A...>());
    if constexpr (Way != Care::Tell && (isHandler<std::decay_t<A>> || ...))
      if (results >= 0 && !HoldingArguments::tookFunctionAway) checkCallbacks(call);
    return results;
  }
  static void checkCallbacks(const Call& call) {
    int i = 1;
    ((++i <= call.count + 1 && isHandler<std::decay_t<A>> && !lua_isfunction(call.L, i) ? tellOfNoFunction(call, i)
                                                                                        : void()),
     ...);
  }
  template <class T, size_t I, auto... Last>
  static T start() {  // I is huge for arguments without a default
    if constexpr (I < sizeof...(Last)) {
      constexpr auto value = std::get<I>(std::tuple(Last...));
      if constexpr (!std::is_same_v<decltype(value), const None>) return static_cast<T>(value);
    }
    return T{};
  }
  // The parameters are the places that the arguments are read into: no heap, no tuple.
  template <Care Way, bool Optional, auto F>
  static int convert(const Call& call, std::decay_t<A>... a) {
    [[maybe_unused]] int i = 0;
    const bool good = (((Optional && i >= call.count) ||
                        (Conv<std::decay_t<A>>::read(call.L, ++i + 1, a) && (Way != Care::Tell || filled(a)))) &&
                       ...);
    if (!good) return Way == Care::Tell ? -i : -1;
    if constexpr (Way == Care::NoNil)
      if (!(exists(a) && ...)) return -1;
    if constexpr (std::is_void_v<R>) {
      invoke<F>(call, a...);
      return 0;
    } else if constexpr (severalResults<std::decay_t<R>>)
      return Conv<std::decay_t<R>>::push(call.L, invoke<F>(call, a...));
    else {
      Conv<std::decay_t<R>>::push(call.L, invoke<F>(call, a...));
      return 1;
    }
  }
  template <auto F>
  static R invoke(const Call& call, std::decay_t<A>&... a) {
    if constexpr (std::is_void_v<C>)
      return F(static_cast<A&&>(a)...);
    else if constexpr (std::is_member_pointer_v<decltype(F)>)
      return (fromTop<C>(call.self())->*F)(static_cast<A&&>(a)...);
    else
      return F(*fromTop<C>(call.self()), static_cast<A&&>(a)...);
  }

  static constexpr bool open = (std::is_base_of_v<Rest, A> || ...);
  static constexpr int needed = size - int((std::is_same_v<A, Rest> + ... + 0));

 public:
  template <Care Way, auto F, auto... Last>
  static constexpr Form form{run<Way, F, Last...>, needed - int(sizeof...(Last)), open ? INT_MAX : size,
                             &typeid(std::decay_t<R>(C*, std::decay_t<A>...))};

  static const char* kind(int argument) {
    const char* kinds[] = {kindOf<std::decay_t<A>>()..., "[no object]"};
    return kinds[argument - 1];
  }
};
template <class R, class C, class... A>
Caller<R, C, A...> caller(R (C::*)(A...));
template <class R, class C, class... A>
Caller<R, C, A...> caller(R (C::*)(A...) const);
template <class R, class... A>
Caller<R, void, A...> caller(R (*)(A...));
template <class R, class C, class... A>
requires(!std::is_const_v<C>) Caller<R, C, A...> caller(R (*)(C&, A...));
template <auto F>
consteval auto plain() {
  if constexpr (std::is_class_v<decltype(F)>)
    return +F;
  else
    return F;
}
template <auto F>
using CallerOf = decltype(caller(plain<F>()));

// orNil<&Node::setUserObject> is that function with OrNil in place of each object.
template <class T>
struct WithNil {
  using type = T;
};
template <class T>
requires std::is_class_v<T>
struct WithNil<T*> {
  using type = OrNil<T>;
};
template <auto F>
struct AllowingNil;
template <class R, class... A, R (*F)(A...)>
struct AllowingNil<F> {
  static R call(typename WithNil<A>::type... a) { return F(a...); }
};
template <class R, class C, class... A, R (C::*F)(A...)>
struct AllowingNil<F> {
  static R call(C& self, typename WithNil<A>::type... a) { return (self.*F)(a...); }
};
template <auto F>
constexpr auto orNil = &AllowingNil<F>::call;

}  // namespace engine::script
