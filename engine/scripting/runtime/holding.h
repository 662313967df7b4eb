// Scripts own nothing that they name. These keep objects alive while the engine works with them on a script's behalf.
#pragma once
#include <utility>
#include <vector>

#include "engine/foundation/base/RefPtr.h"

struct lua_State;

namespace engine::script {

// Around a call by a script: the objects among its arguments live until it is over, since the handlers that it runs may
// drop their last owner.
class HoldingArguments {
 public:
  explicit HoldingArguments(lua_State* L)
      : first(count), outer(std::exchange(caller, L)), outerTook(std::exchange(tookFunctionAway, false)) {}
  HoldingArguments(const HoldingArguments&) = delete;
  ~HoldingArguments() {
    caller = outer;
    if (count != first) letGo();
    tookFunctionAway = outerTook;
  }
  static void hold(Ref& object) {  // for the innermost call; nothing when there is none
    if (!caller) return;
    object.retain();
    if (count == held.size()) held.resize(count + 16);
    held[count++] = &object;
  }
  static lua_State* getCaller() { return caller; }  // that of the innermost call, perhaps a coroutine; null: none

  // Whether the innermost call has let go of a script's function. Then a nil in place of a function is no mistake of
  // the script: it has taken away the one that was set before.
  static inline bool tookFunctionAway = false;

 private:
  void letGo();

  static inline std::vector<Ref*> held;  // of all calls, the innermost last; never made smaller
  static inline std::size_t count = 0;
  static inline lua_State* caller = nullptr;
  const std::size_t first;
  lua_State* const outer;
  const bool outerTook;
};

// All that has a userdata, while the script engine ends: nobody empties those any more, and the last finalizers may
// still use them.
std::vector<RefPtr<Ref>> holdSeenObjects(lua_State* L);

}  // namespace engine::script
