/*
 * Keeps one entry for each node that has actions, steps them in the order they were added, and
 * finds entries through placeByTarget. Actions may add or remove others, or themselves, while
 * update() runs, so places must hold still then: a removed action of the entry being stepped
 * leaves a null, and a removed entry leaves a null target. update() sweeps out the first after
 * each entry, and closeGaps() the second once there are enough. A finished action gets stop(), a
 * removed one dropped().
 */
#include "engine/scene/core/ActionManager.h"

#include <algorithm>

#include "engine/foundation/base/log.h"
#include "engine/foundation/base/prefetch.h"
#include "engine/scene/core/Action.h"
#include "engine/scene/core/Node.h"

namespace engine {

ActionManager::ActionManager() = default;

ActionManager::~ActionManager() { removeAllActions(); }

std::ptrdiff_t ActionManager::find(const Node* target) const {
  auto found = placeByTarget.find(target);
  return found == placeByTarget.end() ? -1 : found->second;
}

void ActionManager::addAction(Action* action, Node* target, bool paused) {
  if (!action || !target) return log("ActionManager::addAction: there is no action or no node");
  // The list may hold the last reference, which removeAction would let go.
  RefPtr<Action> kept(action);
  // An action that already runs leaves its old place and starts anew. The place is looked up only
  // afterwards, as the removal may move entries.
  removeAction(action);
  std::ptrdiff_t place = find(target);
  if (place < 0) {
    place = std::ptrdiff_t(entries.size());
    entries.push_back({target, {}, paused});
    placeByTarget[target] = place;
  }
  entries[place].actions.push_back(kept);
  // Comes last, when the lists are complete, because the start may add or remove actions itself.
  action->startWithTarget(target);
}

// ---- Removing. The entry that is being stepped keeps its places until its last action has returned ----

void ActionManager::removeAt(std::ptrdiff_t place, std::size_t index) {
  auto& actions = entries[place].actions;
  RefPtr<Action> removed = std::move(actions[index]);
  // In the entry being stepped the emptied slot stays, so that the index in update() still points
  // at the same action.
  if (place != stepping) {
    actions.erase(actions.begin() + std::ptrdiff_t(index));
    if (actions.empty()) removeEntry(place);
  }
  removed->dropped();  // the lists are in order again
}

void ActionManager::removeEntry(std::ptrdiff_t place) {
  // Taken out whole before any action hears of it: dropped() may call back into the manager and
  // must find this node gone.
  Entry removed = std::move(entries[place]);
  entries[place].target = nullptr;
  entries[place].actions.clear();
  placeByTarget.erase(removed.target);
  ++freePlaces;
  // During an update the loop there counts places, so they must not shift; update() closes the
  // gaps at its end.
  if (!updating) closeGaps();
  for (Action* action : removed.actions) action->dropped();
}

void ActionManager::closeGaps() {
  // Of 10 entries, 5 free ones are left alone; the sixth makes the list close up.
  if (freePlaces * 2 <= std::ptrdiff_t(entries.size())) return;  // so that each removal pays for one move at most
  std::erase_if(entries, [](const Entry& entry) { return !entry.target; });
  freePlaces = 0;
  // Everything behind a gap has moved forward, so the places are written anew.
  for (std::size_t i = 0; i < entries.size(); ++i) placeByTarget[entries[i].target] = std::ptrdiff_t(i);
}

void ActionManager::removeAction(Action* action) {
  // Goes by the original target, since stop() has cleared the other one and setTarget may have
  // changed it.
  std::ptrdiff_t place = action ? find(action->getOriginalTarget()) : -1;
  if (place < 0) return;
  auto& actions = entries[place].actions;
  auto found = std::find(actions.begin(), actions.end(), action);
  if (found != actions.end()) removeAt(place, std::size_t(found - actions.begin()));
}

bool ActionManager::removeFirst(int tag, const Node* target) {
  std::ptrdiff_t place = find(target);
  if (place < 0) return false;
  auto& actions = entries[place].actions;
  auto found = std::find_if(actions.begin(), actions.end(),
                            [tag](const RefPtr<Action>& action) { return action && action->getTag() == tag; });
  if (found == actions.end()) return false;
  removeAt(place, std::size_t(found - actions.begin()));
  return true;
}

void ActionManager::removeActionByTag(int tag, Node* target) { removeFirst(tag, target); }

// Searches from the start after each removal, because dropped() may have changed the lists.
void ActionManager::removeAllActionsByTag(int tag, Node* target) {
  while (removeFirst(tag, target)) continue;
}

void ActionManager::removeAllActionsFromTarget(Node* target) {
  std::ptrdiff_t place = find(target);
  if (place < 0) return;
  if (place != stepping) return removeEntry(place);
  // The entry stays, as update() is inside it. Its actions are exchanged for as many nulls, so
  // that the index there remains within the list, and passOver ends its loop. What is added to the
  // node from now on waits for the next frame.
  std::vector<RefPtr<Action>> removed(entries[place].actions.size());
  removed.swap(entries[place].actions);
  passOver = true;
  for (Action* action : removed)
    if (action) action->dropped();
}

void ActionManager::removeAllActions() {
  // Closing gaps only moves entries to lower places, which are still to come when going from the
  // back. The size is checked again because the list may have shrunk meanwhile.
  for (std::size_t i = entries.size(); i-- > 0;)
    if (i < entries.size() && entries[i].target) removeAllActionsFromTarget(entries[i].target);
}

// ---- Looking up ----

bool ActionManager::holds(const Action* action) const {
  std::ptrdiff_t place = find(action->getOriginalTarget());
  return place >= 0 && std::ranges::count(entries[place].actions, action, &RefPtr<Action>::get) > 0;
}

Action* ActionManager::getActionByTag(int tag, const Node* target) const {
  std::ptrdiff_t place = find(target);
  if (place < 0) return nullptr;
  for (auto& action : entries[place].actions)
    if (action && action->getTag() == tag) return action;
  return nullptr;
}

std::ptrdiff_t ActionManager::getNumberOfRunningActionsInTarget(const Node* target) const {
  std::ptrdiff_t place = find(target);
  if (place < 0) return 0;
  auto& actions = entries[place].actions;
  // Leaves out the nulls of actions removed during the current step.
  return std::count_if(actions.begin(), actions.end(), [](const RefPtr<Action>& action) { return action.get(); });
}

// ---- Pausing ----

void ActionManager::pauseTarget(Node* target) {
  if (std::ptrdiff_t place = find(target); place >= 0) entries[place].paused = true;
}

void ActionManager::resumeTarget(Node* target) {
  if (std::ptrdiff_t place = find(target); place >= 0) entries[place].paused = false;
}

// Returns only the nodes it paused itself, so that resumeTargets does not wake those that were
// paused before.
Vector<Node*> ActionManager::pauseAllRunningActions() {
  Vector<Node*> paused;
  for (Entry& entry : entries)
    if (entry.target && !entry.paused) {
      entry.paused = true;
      paused.pushBack(entry.target);
    }
  return paused;
}

void ActionManager::resumeTargets(const Vector<Node*>& targets) {
  for (Node* target : targets) resumeTarget(target);
}

// ---- Stepping ----

void ActionManager::update(float delta) {
  if (updating) return log("ActionManager::update: called by one of its own actions");
  // A step may let go of the last reference to the manager.
  RefPtr<ActionManager> self(this);
  updating = true;
  // Actions may add entries and actions, which moves both lists: nothing is kept across a step but places in them.
  for (std::size_t place = 0; place < entries.size(); ++place) {
    if (place + 8 < entries.size()) {  // first the list of an entry, and some entries later what stands in it
      prefetch(entries[place + 8].actions.data(), sizeof(RefPtr<Action>));
      const Entry& next = entries[place + 4];
      prefetch(next.target, 320);  // as far as its place, scale and turn
      if (!next.actions.empty()) prefetch(next.actions.front(), 128);
    }
    // Read once for each entry: when an action pauses its own node, the rest of its list still
    // runs in this frame.
    if (!entries[place].target || entries[place].paused) continue;
    stepping = std::ptrdiff_t(place);
    passOver = false;
    for (std::size_t i = 0; i < entries[place].actions.size() && !passOver; ++i) {
      // This reference keeps the action alive when it removes itself during its step.
      RefPtr<Action> action = entries[place].actions[i];
      if (!action) continue;
      auto isHere = [&] { return entries[place].actions[i] == action; };  // it may have been removed, also by itself
      stepped = action;
      action->step(delta);
      stepped = nullptr;
      if (!isHere()) {
        // An action that was removed and added again during its step is held once more and must
        // not be told that it was dropped.
        if (!holds(action)) action->dropped();  // once more: its next part may have begun since
        continue;
      }
      if (!action->isDone()) continue;
      action->stop();
      // Checked again because stop() may have removed it. The slot becomes null instead of being
      // erased, so that i does not skip the next action.
      if (isHere()) entries[place].actions[i] = nullptr;
    }
    // Cleared before the sweep: from here on the entry may be removed like the others.
    stepping = -1;
    std::erase(entries[place].actions, nullptr);
    if (entries[place].actions.empty()) removeEntry(std::ptrdiff_t(place));
  }
  updating = false;
  // The loop is over, so places may move again, and the gaps it left can be closed.
  closeGaps();
}

}  // namespace engine
