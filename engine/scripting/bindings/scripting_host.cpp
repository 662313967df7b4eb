// What scripts see of engine/scripting/host: touches on nodes, archives of modules, handlers by kind.
#include "engine/debug/nodeSearch.h"
#include "engine/foundation/base/numbers.h"
#include "engine/scene/core/Node.h"
#include "engine/scripting/bindings/bindings.h"
#include "engine/scripting/host/LuaEngine.h"
#include "engine/scripting/host/LuaTouchEventManager.h"
#include "engine/scripting/host/ScriptHandlerMgr.h"
#include "engine/scripting/runtime/bind.h"

// Makes ScriptHandlerMgr the top of its own hierarchy. The specialization has to precede the first
// use of TopOf for this type, which is why it stands ahead of the tables: C++ does not allow
// specializing a template after it was instantiated for the same type.
template <>
struct engine::script::TopOf<engine::ScriptHandlerMgr> {
  using type = ScriptHandlerMgr;
};

namespace engine::script {

namespace {

// ---- Touches: these functions count no arguments, and one that is left out is false or 0 ----

LuaTouchEventManager& touches() { return *LuaTouchEventManager::getInstance(); }
// Follows Lua's idea of truth: nil, false and an absent argument give false, but the number 0 and
// an empty string give true.
bool flag(const Rest& rest) { return lua_toboolean(rest.L, rest.first); }

// The getters for swallowing, capturing and mode look a node up with find and so leave no entry
// behind. Their setters use findOrCreate, so even setting false creates an entry, which
// removeTouchEvent takes away again.
constexpr Row nodeTouches[] = {
    own<[](Node& self, Rest) { return touches().isTouchEnabled(&self); }>("isTouchEnabled", "", 0).takes("()"),
    own<[](Node& self, Rest rest) { touches().setTouchEnabled(&self, flag(rest)); }>("setTouchEnabled", "", 0)
        .takes("(enabled: boolean)"),
    own<[](Node& self, Rest) {
      const LuaEventNode* eventNode = touches().find(&self);
      // find gives null for a node without an entry; that counts as false and must be tested
      // before the field is read.
      return eventNode && eventNode->swallowEnabled;
    }>("isTouchSwallowEnabled", "", 0)
        .takes("()"),
    own<[](Node& self, Rest rest) { touches().findOrCreate(&self)->swallowEnabled = flag(rest); }>(
        "setTouchSwallowEnabled", "", 0)
        .takes("(enabled: boolean)"),
    own<[](Node& self, Rest) {
      const LuaEventNode* eventNode = touches().find(&self);
      return eventNode && eventNode->captureEnabled;
    }>("isTouchCaptureEnabled", "", 0)
        .takes("()"),
    own<[](Node& self, Rest rest) { touches().findOrCreate(&self)->captureEnabled = flag(rest); }>(
        "setTouchCaptureEnabled", "", 0)
        .takes("(enabled: boolean)"),
    own<[](Node& self, Rest rest) {
      // lua_tonumber gives 0 for an absent or non-numeric argument, so setTouchMode() stores 0.
      // That is not the mode a node without an entry reports, which is 1.
      touches().findOrCreate(&self)->touchMode = toInt(lua_tonumber(rest.L, rest.first));
    }>("setTouchMode", "", 0)
        .takes("(mode: Layer::TouchMode)"),
    own<[](Node& self, Rest) {
      const LuaEventNode* eventNode = touches().find(&self);
      return eventNode ? eventNode->touchMode : 1;
    }>("getTouchMode", "", 0)
        .takes("() → Layer::TouchMode"),
    own<[](Node& self, Rest) { touches().remove(&self); }>("removeTouchEvent", "", 0).takes("()"),
    own<[](Node& self, Rest rest) -> std::optional<Rect> {
      // Any argument after the node makes the range non-empty, and the answer is then an empty
      // optional instead of a box.
      if (rest.first <= rest.last) return {};
      return utils::getCascadeBoundingBox(&self);
    }>("getCascadeBoundingBox", "", 0)
        .takes("()"),
};

// ---- Archives ----

constexpr Row archives[] = {
    own<[](Rest rest) -> std::optional<bool> {  // the path is the last argument
      // An empty optional for a call without arguments differs from false, which stands for a path
      // that could not be read or an archive that did not load.
      if (rest.last < rest.first) return {};
      std::string path;
      // Reading from the end of the range means extra arguments in front are ignored, so
      // cc:LuaLoadChunksFromZIP(path) finds its path too. Loading is tried only if the path could
      // be read.
      return Conv<std::string>::read(rest.L, rest.last, path) &&
             LuaEngine::getInstance()->getStack()->loadChunksFromZip(rest.L, path);
    }>("LuaLoadChunksFromZIP", "", 0)
        .takes("(path: string)"),
};

// ---- Handlers ----

constexpr Row handlerManager[] = {
    told<&ScriptHandlerMgr::getInstance>("getInstance"),
    told<[](ScriptHandlerMgr& self, Ref* object, Handler handler, double kind) {
      // The kind comes in as a Lua number and is converted for the call alone; the script gets
      // back the number it passed.
      self.registerScriptHandler(object, handler, HandlerType(toInt(kind)));
      return kind;
    }>("registerScriptHandler")
        .takes("(object: cc.Ref, function, kind: HandlerType)"),
    told<[](ScriptHandlerMgr& self, Ref* object, double kind) {
      // Object and kind together select the handler, so both must match the registration. To drop
      // the handlers of every kind, use removeObjectAllHandlers.
      self.unregisterScriptHandler(object, HandlerType(toInt(kind)));
      return kind;
    }>("unregisterScriptHandler")
        .takes("(object: cc.Ref, kind: HandlerType)"),
    told<[](ScriptHandlerMgr& self, Ref* object) {
      self.removeObjectAllHandlers(object);
      return object;
    }>("removeObjectAllHandlers"),
};

}  // namespace

// Uses three ways of binding: more rows for the existing Node type, free functions in the cc
// table, and a class of its own that scripts find as ScriptHandlerMgr, without the cc prefix.
void bindScriptingHost(lua_State* L) {
  addRows(L, typeOf<Node>, nodeTouches);
  bindPlain(L, "cc", archives);
  bindClass<ScriptHandlerMgr>(L, "ScriptHandlerMgr", "", handlerManager);
}

}  // namespace engine::script
