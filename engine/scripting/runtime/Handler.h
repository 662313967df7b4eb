// A script function that the engine keeps and calls later. Copies share the function; it goes with the last of them.
//   fn<[](MenuItem& item, Handler tapped) { item.tapped = tapped; }>("registerScriptTapHandler")
//   item->tapped(item->getTag(), item);         // arguments as rows return them; nothing happens without a function
#pragma once
#include <memory>
#include "engine/scripting/runtime/convert.h"

namespace engine::script {

void openHandlers(lua_State* L);

// Calls the function under the topmost arguments, and takes all of them off. The answer is the first result as a
// whole number, true being 1; 0 after an error, which is logged with its traceback and handed to __G__TRACKBACK__.
int callFunction(lua_State* L, int arguments);

class Handler {
 public:
  static constexpr const char* kind = "[not function]";  // in messages about a wrong argument

  Handler() = default;
  Handler(lua_State* L, int index);  // holds nothing if the value there is no function
  explicit operator bool() const { return bool(reference); }

  template <class... A>
  int operator()(const A&... arguments) const {
    lua_State* L = state();  // a coroutine that made the handler may be gone
    if (!L || !reference || !lua_checkstack(L, sizeof...(A) + 8)) return 0;
    lua_rawgeti(L, LUA_REGISTRYINDEX, *reference);  // stays alive here when the call releases this handler
    (Conv<std::decay_t<const A>>::push(L, arguments), ...);
    return callFunction(L, sizeof...(A));
  }

 private:
  std::shared_ptr<const int> reference;  // in the registry
};
template <>
struct Conv<Handler> {
  static bool read(lua_State* L, int index, Handler& to) { return to = Handler(L, index), true; }
};

}  // namespace engine::script
