// A script function that the engine keeps and calls later. Copies share the function; it goes with the last of them.
//   fn<[](MenuItem& item, Handler tapped) { item.tapped = tapped; }>("registerScriptTapHandler")
//   item->tapped(item->getTag(), item);         // arguments as rows return them; nothing happens without a function
// Classes that know nothing of scripts keep the number of a function instead, and give it back to the script engine.
#pragma once
#include <memory>

#include "engine/scripting/runtime/convert.h"
#include "engine/scripting/runtime/holding.h"

namespace engine::script {

void openHandlers(lua_State* L);

// ---- Numbered functions: from 1, never used again ----
int keepFunction(lua_State* L, int index);  // 0 if the value there is no function
bool pushFunction(lua_State* L, int id);    // pushes nothing when it is gone
void dropFunction(int id);

// Calls the function under the topmost arguments, and takes all of them off. The answer is the first result as a
// whole number, true being 1; 0 after an error, which is logged with its traceback and handed to __G__TRACKBACK__.
int callFunction(lua_State* L, int arguments);
bool tryFunction(lua_State* L, int arguments, int results);  // leaves the results; after an error false, and nothing
int toAnswer(lua_State* L, int index);                       // a number cut to a whole one, true as 1, else 0
bool insideCall();                                           // whether a script is running
void pushGlobal(lua_State* L, const char* name);             // nil if it is not there, also where scripts forbid to ask

template <class... A>
int callFunction(int id, const A&... arguments) {
  lua_State* L = state();  // a coroutine that made the handler may be gone
  if (!L || !lua_checkstack(L, sizeof...(A) + 8) || !pushFunction(L, id)) return 0;
  (Conv<std::decay_t<const A>>::push(L, arguments), ...);
  return callFunction(L, int(sizeof...(A)));  // the function stays alive there when the call releases its handler
}

class Handler {
 public:
  static constexpr const char* kind = "[not function]";  // in messages about a wrong argument

  Handler() = default;
  explicit Handler(int id);  // takes over the function that the caller kept
  Handler(lua_State* L, int index) : Handler(keepFunction(L, index)) {}
  Handler(const Handler&) = default;
  Handler(Handler&&) = default;
  Handler& operator=(Handler other) {  // which lets the old function go
    id.swap(other.id);
    return *this;
  }
  ~Handler() {
    if (id) HoldingArguments::tookFunctionAway = true;
  }
  explicit operator bool() const { return bool(id); }
  int newId() const;  // for a class that keeps numbers; 0 without a function
  bool push(lua_State* L) const { return id && pushFunction(L, *id); }  // for tryFunction; nothing without a function

  template <class... A>
  int operator()(const A&... arguments) const {
    return id ? callFunction(*id, arguments...) : 0;
  }

 private:
  std::shared_ptr<const int> id;
};
template <>
struct Conv<Handler> {
  static bool read(lua_State* L, int index, Handler& to) {
    to = Handler(L, index);
    return true;
  }
};

}  // namespace engine::script
