// Brings touches to the nodes that scripts made touchable. A finger that goes down looks for nodes from the front to
// the back; those that take it are told of the whole gesture, each time after their touchable ancestors, from the
// outermost inwards.
#pragma once
#include <set>
#include <unordered_map>
#include <vector>

#include "engine/foundation/base/Singleton.h"
#include "engine/scripting/host/LuaEventNode.h"

namespace engine {

class EventListenerTouchAllAtOnce;

class LuaTouchEventManager : public Singleton<LuaTouchEventManager> {
 public:
  LuaTouchEventManager();
  ~LuaTouchEventManager();

  LuaEventNode* find(const Node* node) const;  // null when a script never asked for touches there
  LuaEventNode* findOrCreate(Node* node);
  void remove(const Ref* node);  // its settings, too; also what a node does when it ends

  bool isTouchEnabled(const Node* node) const;
  void setTouchEnabled(Node* node, bool enabled);

 private:
  using Touches = std::vector<Touch*>;
  using Delivery = void (LuaTouchEventManager::*)(const Touches&);
  using EventNodes = std::vector<RefPtr<LuaEventNode>>;
  struct Target {  // a node that takes part in the gesture
    RefPtr<LuaEventNode> eventNode;
    bool single;  // for the whole gesture, whatever the node's mode becomes
    int touchId;  // its finger, where it follows a single one
  };

  void deliver(Delivery delivery, const Touches& touches);
  void touchesBegan(const Touches& touches);
  void touchesMoved(const Touches& touches) { tellTargets(LuaEventNode::MOVED, touches); }
  void touchesEnded(const Touches& touches);
  void touchesCancelled(const Touches& touches);
  void forgetLostGesture(const Touches& began);
  void tellTargets(LuaEventNode::Action action, const Touches& touches);

  bool mayTouch(const LuaEventNode& eventNode) const;
  EventNodes pathTo(LuaEventNode* eventNode) const;  // the outermost first, the node itself last
  EventNodes enabledFromFrontToBack() const;
  void listenWhileNeeded();

  std::unordered_map<unsigned, RefPtr<LuaEventNode>> eventNodes;  // by objectId
  std::set<unsigned> enabled;
  RefPtr<EventListenerTouchAllAtOnce> listener;  // null while no node is enabled
  int deliveries = 0;  // under way: a handler may switch its node off and on again, and keeps the gesture

  std::set<int> fingers;
  std::vector<Target> targets;
};

}  // namespace engine
