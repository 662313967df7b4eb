// The classes of engine/foundation/base.
#include "engine/scripting/bindings/bindings.h"
#include "engine/scripting/runtime/bind.h"

namespace engine::script {

namespace {

// Bound to free functions of engine::script, not to members of Ref.
constexpr Row ref[] = {
    fn<&script::retain>("retain"),
    fn<&script::release>("release"),
    fn<&script::getReferenceCount>("getReferenceCount"),
};

}  // namespace

// The base name is empty because cc.Ref is a root; cc.Touch, cc.Event and cc.EventListener name it
// as theirs.
void bindFoundationBase(lua_State* L) { bindClass<Ref>(L, "cc.Ref", "", ref); }

}  // namespace engine::script
