#include "engine/actions/CompositeActions.h"

#include <algorithm>
#include <cfloat>
#include <cmath>
#include <span>
#include <string>

#include "engine/foundation/base/log.h"
#include "engine/foundation/base/tellMistake.h"
#include "engine/scene/core/ActionInstant.h"
#include "engine/scene/core/ActionManager.h"
#include "engine/scene/core/Node.h"

namespace engine {

namespace {

constexpr float noTime = 0.0001f;  // functions in a sequence last some epsilons

// Folds a list from the left: a, b, c become ((a, b), c). A long one is halved first: it would nest as deep as it is
// long, and a frame would walk all the way down.
template <class Pair>
FiniteTimeAction* fold(std::span<FiniteTimeAction* const> actions) {
  if (actions.size() > 64) {
    const std::size_t half = actions.size() / 2;
    return Pair::createWithTwoActions(fold<Pair>(actions.first(half)), fold<Pair>(actions.subspan(half)));
  }
  FiniteTimeAction* all = actions[0];
  for (FiniteTimeAction* next : actions.subspan(1)) all = Pair::createWithTwoActions(all, next);
  return all;
}

template <class Pair>
Pair* pairUp(std::span<FiniteTimeAction* const> actions) {
  if (actions.empty()) return nullptr;
  if (const auto missing = std::ranges::find(actions, nullptr); missing != actions.end()) {
    tellMistake("Sequence, Spawn: number " + std::to_string(missing - actions.begin() + 1) + " of the " +
                std::to_string(actions.size()) + " actions is null");
    return nullptr;
  }
  if (actions.size() == 1) return Pair::createWithTwoActions(actions[0], ExtraAction::create());
  return static_cast<Pair*>(fold<Pair>(actions));
}

// An instant action acts at every update. Within a sequence it acts once for each start, as a part of a composite must.
void actOnce(Inner<FiniteTimeAction>& part) {
  if (!part->getDuration()) part = Sequence::create(part.get());
}

// Whether a function has just ended the action that it belongs to.
bool isRemoved(const Node* target) {
  const ActionManager* manager = target ? target->getActionManager() : nullptr;
  return manager && manager->hasRemovedStepped();
}

// An action that contained itself would start itself for ever.
bool mayHold(const Action* outer, const Action* inner) {
  const bool inside = inner && (inner == outer || inner->contains(outer));
  if (inside) log("setInnerAction: an action can't contain itself");
  return !inside;
}

}  // namespace

// ---- ExtraAction, DelayTime ----

ExtraAction* ExtraAction::create() { return with(); }
FiniteTimeAction* ExtraAction::reverse() const { return create(); }

DelayTime* DelayTime::create(float duration) { return with(duration); }
FiniteTimeAction* DelayTime::reverse() const { return clone(); }

// ---- Sequence ----

Sequence* Sequence::create(const Vector<FiniteTimeAction*>& actions) {
  return pairUp<Sequence>({actions.begin(), actions.end()});
}
Sequence* Sequence::createFrom(std::initializer_list<FiniteTimeAction*> actions) { return pairUp<Sequence>(actions); }
Sequence* Sequence::createWithTwoActions(FiniteTimeAction* first, FiniteTimeAction* second) {
  return with(first, second);
}

bool Sequence::ready() { return initWithDuration(actions[0]->getDuration() + actions[1]->getDuration()); }

FiniteTimeAction* Sequence::reverse() const { return with(reversed(actions[1]), reversed(actions[0])); }

void Sequence::startWithTarget(Node* node) {
  ActionInterval::startWithTarget(node);
  split = actions[0]->getDuration() / std::max(duration, FLT_EPSILON);
  last = -1;
}

void Sequence::stop() {
  if (last != -1) actions[last]->stop();
  ActionInterval::stop();
}

void Sequence::update(float time) {
  int found = split > 0 && time < split ? 0 : 1;  // an ease may lead to times below 0
  float partTime = 1;
  if (found == 0) partTime = time / split;
  if (found == 1 && split != 1) partTime = (time - split) / (1 - split);

  if (found == 1 && last == -1) actions[0]->startWithTarget(target);  // its whole time lay between two frames
  if (found == 1 && last != 1) {
    actions[0]->update(1);
    actions[0]->stop();
  } else if (found == 0 && last == 1) {                // time runs backwards
    if (!actions[1]->isDone()) actions[1]->update(0);  // an instant one has acted
    actions[1]->stop();
  }

  if (found == last && actions[found]->isDone()) return;
  if (found != last) actions[found]->startWithTarget(target);
  last = found;  // before the update, whose functions may start this sequence anew
  actions[found]->update(partTime);
}

// ---- Spawn ----

Spawn* Spawn::create(const Vector<FiniteTimeAction*>& actions) {
  return pairUp<Spawn>({actions.begin(), actions.end()});
}
Spawn* Spawn::createFrom(std::initializer_list<FiniteTimeAction*> actions) { return pairUp<Spawn>(actions); }
Spawn* Spawn::createWithTwoActions(FiniteTimeAction* first, FiniteTimeAction* second) { return with(first, second); }

bool Spawn::ready() {
  float longer = std::max(first->getDuration(), second->getDuration());
  for (auto* part : {&first, &second}) {
    float rest = longer - (*part)->getDuration();
    if (rest > 0) *part = Sequence::createWithTwoActions(*part, DelayTime::create(rest));
    actOnce(*part);
  }
  return initWithDuration(longer);
}

FiniteTimeAction* Spawn::reverse() const { return with(reversed(first), reversed(second)); }

void Spawn::startWithTarget(Node* node) {
  ActionInterval::startWithTarget(node);
  first->startWithTarget(node);
  second->startWithTarget(node);
}

void Spawn::stop() {
  first->stop();
  second->stop();
  ActionInterval::stop();
}

void Spawn::update(float time) {
  first->update(time);
  second->update(time);
}

// ---- Repeat ----

Repeat* Repeat::create(FiniteTimeAction* action, unsigned times) { return with(action, times); }

bool Repeat::ready() {
  instant = dynamic_cast<ActionInstant*>(inner.get());
  times = instant && asked ? asked - 1 : asked;
  constexpr unsigned most = 1 << 20;  // they all take place in one frame
  if (instant && times > most) {
    log("Repeat: an action without a duration runs %u times at most", most);
    times = most;
  }
  return initWithDuration(inner->getDuration() * float(asked));
}

void Repeat::setInnerAction(FiniteTimeAction* action) {
  if (mayHold(this, action)) inner = action;
}

FiniteTimeAction* Repeat::reverse() const { return with(reversed(inner), asked); }

void Repeat::startWithTarget(Node* node) {
  ActionInterval::startWithTarget(node);
  total = 0;
  if (inner) inner->startWithTarget(node);
}

void Repeat::stop() {
  if (inner) inner->stop();
  ActionInterval::stop();
}

void Repeat::update(float time) {
  if (!inner) return;
  RefPtr<FiniteTimeAction> running = inner;  // it may call a script that replaces it
  const float rounds = time * float(times);  // that should have passed
  bool begins = false;
  // Functions alone follow at once, like the parts of a sequence: an enemy that has been removed drops all its coins.
  // So do rounds that are all due when another part of a spawn ends the action.
  const bool endsWithAction = running->getDuration() > noTime && !(time >= 1 && isRemoved(target));
  // The last round ends with the whole time, whatever rounding makes of the others.
  while (!isDone() && (total + 1 < times ? rounds > float(total + 1) : time >= 1)) {
    const unsigned completed = ++total;
    running->update(1);
    // One of its functions has started or ended this action.
    if (total != completed || (endsWithAction && isRemoved(target))) return;
    running->stop();
    if (isDone()) return;
    running->startWithTarget(target);
    begins = true;
  }
  if (instant || isDone()) return;
  const float passed = rounds - float(total);
  // The step that begins a round leads less far into it: games are tuned to that.
  running->update(begins && passed < 1 ? passed / float(times) : passed);
}

// ---- RepeatForever ----

RepeatForever* RepeatForever::create(ActionInterval* action) { return with(action); }

void RepeatForever::setInnerAction(ActionInterval* action) {
  if (mayHold(this, action)) inner = action;
}

FiniteTimeAction* RepeatForever::reverse() const { return with(reversed(inner)); }

void RepeatForever::startWithTarget(Node* node) {
  ActionInterval::startWithTarget(node);
  if (inner) inner->startWithTarget(node);
}

void RepeatForever::step(float seconds) {
  if (!inner) return;
  RefPtr<ActionInterval> running = inner;  // it may call a script that replaces it
  running->step(seconds);
  if (!running->isDone() || isRemoved(target)) return;
  float length = running->getDuration();
  float beyond = running->getElapsed() - length;
  if (beyond > length) beyond = length > 0 ? std::fmod(beyond, length) : 0;
  running->startWithTarget(target);
  running->step(0);  // the first step after a start takes no time
  running->step(beyond);
}

// ---- ReverseTime ----

ReverseTime* ReverseTime::create(const FiniteTimeAction* action) { return action ? with(action->clone()) : nullptr; }
bool ReverseTime::ready() {
  actOnce(other);
  return initWithDuration(other->getDuration());
}
FiniteTimeAction* ReverseTime::reverse() const { return other->clone(); }

void ReverseTime::startWithTarget(Node* node) {
  ActionInterval::startWithTarget(node);
  other->startWithTarget(node);
}

void ReverseTime::stop() {
  other->stop();
  ActionInterval::stop();
}

void ReverseTime::update(float time) { other->update(1 - time); }

// ---- TargetedAction ----

TargetedAction* TargetedAction::create(Node* target, FiniteTimeAction* action) { return with(target, action); }
void TargetedAction::setForcedTarget(Node* node) { forcedTarget = node; }
bool TargetedAction::ready() {
  actOnce(action);
  return initWithDuration(action->getDuration());
}
FiniteTimeAction* TargetedAction::reverse() const { return with(forcedTarget, reversed(action)); }

void TargetedAction::startWithTarget(Node* node) {
  ActionInterval::startWithTarget(node);
  action->startWithTarget(forcedTarget);
}

void TargetedAction::stop() { action->stop(); }
void TargetedAction::update(float time) { action->update(time); }

}  // namespace engine
