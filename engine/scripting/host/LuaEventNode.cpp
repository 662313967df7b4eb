/*
 * Hands touches on a node to scripts. call checks that there are a Lua state, a living node and a
 * dispatcher function, describes the touch in a table, and passes node, phase and table on. The
 * node is held weakly, so each method copes with one that is gone.
 */
#include "engine/scripting/host/LuaEventNode.h"

#include "engine/events/Touch.h"
#include "engine/scene/core/Node.h"
#include "engine/scripting/runtime/Handler.h"

namespace engine {

namespace {

// Indexed by Action, so the order must follow that enum: ENDED is 2 and gives "ended".
constexpr const char* actionNames[] = {"began", "moved", "ended", "cancelled", "added", "removed"};

void addPlace(ValueMap& to, const Touch& touch) {
  const Vec2 now = touch.getLocation(), before = touch.getPreviousLocation();
  to["x"] = now.x;
  to["y"] = now.y;
  to["prevX"] = before.x;
  to["prevY"] = before.y;
}

// Leaves the function on top when it answers true, and the stack as it was otherwise.
bool pushDispatcher(lua_State* L) {  // the game's own function
  lua_rawgeti(L, LUA_REGISTRYINDEX, script::typeOf<Node>.functions);
  lua_pushliteral(L, "EventDispatcher");
  lua_rawget(L, -2);
  lua_remove(L, -2);
  if (lua_isfunction(L, -1)) return true;
  lua_pop(L, 1);
  return false;
}

}  // namespace

LuaEventNode::LuaEventNode(Node* node) : node(node) {}
Node* LuaEventNode::getNode() const { return node; }
bool LuaEventNode::isRunning() const { return node && node->isRunning(); }

bool LuaEventNode::isVisible() const {
  for (const Node* each = node; each; each = each->getParent())
    if (!each->isVisible()) return false;
  // Without a node the loop never runs, and the answer is false.
  return node;
}

// A single call reads touches.front(), so the span must then hold at least one touch.
bool LuaEventNode::call(Phase phase, Action action, std::span<Touch* const> touches, bool single) const {
  lua_State* L = script::state();
  if (!L || !node || !lua_checkstack(L, 16) || !pushDispatcher(L)) return false;

  ValueMap event;
  event["name"] = actionNames[action];
  event["mode"] = single ? 1 : 0;
  event["phase"] = phase == CAPTURING ? "capturing" : "targeting";
  if (single) {
    addPlace(event, *touches.front());
  } else {
    ValueMap points;
    for (const Touch* touch : touches) {
      const std::string id = std::to_string(touch->getID());
      ValueMap point;
      point["id"] = id;
      addPlace(point, *touch);
      points[id] = std::move(point);
    }
    event["points"] = std::move(points);
  }
  script::Conv<Node*>::push(L, node);
  lua_pushinteger(L, phase);
  script::Conv<ValueMap>::push(L, event);
  return script::callFunction(L, 3) == 1;
}

}  // namespace engine
