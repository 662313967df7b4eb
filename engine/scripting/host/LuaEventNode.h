// What a script wants of touches on one node (node:setTouchEnabled and its siblings), and the way to the script: the
// function `EventDispatcher` of cc.Node gets the node, the phase and a table about the touch.
#pragma once
#include <span>

#include "engine/foundation/base/RefPtr.h"

namespace engine {

class Node;
class Touch;

class LuaEventNode : public Ref {
 public:
  enum Phase { TARGETING = 2, CAPTURING };  // as scripts get them
  enum Action { BEGAN, MOVED, ENDED, CANCELLED, ADDED, REMOVED };

  explicit LuaEventNode(Node* node);
  Node* getNode() const;  // null once the node is gone or was detached
  void detach() { node = nullptr; }
  bool isRunning() const;
  bool isVisible() const;  // with all its ancestors

  bool isSingle() const { return touchMode != 0; }
  // Whether the script answered true. A single touch comes alone, several come with their ids: an ancestor hears of
  // them as the node does that they are for.
  bool call(Phase phase, Action action, std::span<Touch* const> touches, bool single) const;

  bool captureEnabled = true;  // else neither the node nor what is below it gets touches
  bool swallowEnabled = true;  // a touch that this node takes reaches nobody behind it
  int touchMode = 1;           // 0: all fingers at once; else the first one that touches the node

 private:
  WeakPtr<Node> node;
};

}  // namespace engine
