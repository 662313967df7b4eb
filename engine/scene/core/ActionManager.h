// Steps the running actions of all nodes, once a frame before everything else. Nodes reach it through runAction,
// stopAction and their siblings. Actions may remove and add actions, also of their own node, while they step.
#pragma once
#include <cstddef>
#include <unordered_map>
#include <vector>

#include "engine/foundation/base/RefPtr.h"
#include "engine/foundation/base/Vector.h"

namespace engine {

class Action;
class Node;

class ActionManager : public Ref {
 public:
  ActionManager();
  ~ActionManager() override;

  // An action that runs on another node leaves that one first. `paused` counts for a node without other actions.
  void addAction(Action* action, Node* target, bool paused);

  // Removed actions are not stopped: they hear dropped().
  void removeAction(Action* action);
  void removeActionByTag(int tag, Node* target);  // the first of them
  void removeAllActionsByTag(int tag, Node* target);
  void removeAllActionsFromTarget(Node* target);
  void removeAllActions();

  bool holds(const Action* action) const;  // it was added, and is neither done nor removed
  bool isStepping(const Action* action) const { return action == stepped; }  // it may start itself anew meanwhile
  bool hasRemovedStepped() const { return stepped && !holds(stepped); }      // one of its own functions has ended it
  Action* getActionByTag(int tag, const Node* target) const;
  std::ptrdiff_t getNumberOfRunningActionsInTarget(const Node* target) const;

  void pauseTarget(Node* target);
  void resumeTarget(Node* target);
  Vector<Node*> pauseAllRunningActions();  // returns those that were not paused yet
  void resumeTargets(const Vector<Node*>& targets);

  void update(float delta);

 private:
  struct Entry {                          // one node and its actions
    RefPtr<Node> target;                  // null: the place is free
    std::vector<RefPtr<Action>> actions;  // null where one was removed while the entry is stepped
    bool paused;
  };
  std::ptrdiff_t find(const Node* target) const;  // -1 without actions
  void removeAt(std::ptrdiff_t entry, std::size_t action);
  bool removeFirst(int tag, const Node* target);  // false when there is none
  void removeEntry(std::ptrdiff_t entry);
  void closeGaps();

  std::vector<Entry> entries;  // in the order in which their nodes came
  std::unordered_map<const Node*, std::ptrdiff_t> placeByTarget;
  std::ptrdiff_t freePlaces = 0;
  std::ptrdiff_t stepping = -1;  // the entry whose actions run now; it stays until they have
  const Action* stepped = nullptr;
  bool passOver = false;  // all actions of that entry were removed: what came after runs from the next frame on
  bool updating = false;  // then no entry changes its place
};

}  // namespace engine
