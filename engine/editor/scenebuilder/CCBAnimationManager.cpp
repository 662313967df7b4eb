/*
 * Turns the timelines of one document into engine actions and looks after them until their end. A
 * start stops what ran before, gives the nodes their first frame and one Sequence per track, and
 * then gives the root its clock: callbacks, sounds and a last action that ends the sequence. That
 * end clears the running sequence, starts the chained one and then tells the delegate. What
 * belongs to a node stands in `animated` under its objectId, with a weak reference, so an entry
 * may outlive its node. `starts` grows with a start or a stop, which lets code that has just run a
 * callback see that things have changed under it. The root has to be set before a start, which
 * does nothing without one.
 */
#include "engine/editor/scenebuilder/CCBAnimationManager.h"

#include <cmath>
#include <utility>

#include "engine/actions/CompositeActions.h"
#include "engine/actions/InstantActions.h"
#include "engine/editor/scenebuilder/TimelineActions.h"
#include "engine/foundation/base/log.h"
#include "engine/foundation/base/tellMistake.h"

namespace scenebuilder {

using namespace engine;

namespace {

using Steps = Vector<FiniteTimeAction*>;

// A NaN, an infinity or a negative time counts as 0, so -0.5 gives 0 while 0.25 stays as it is.
float asDuration(float seconds) { return std::isfinite(seconds) && seconds > 0 ? seconds : 0; }

// A delay of 0 is left out, so steps that share a time follow each other directly.
void addDelay(Steps& steps, float seconds) {
  if (asDuration(seconds) > 0) steps.pushBack(DelayTime::create(seconds));
}

// `actionOf` gets the values of a keyframe, and may answer null.
template <class ActionOf>
Sequence* channelAction(CCBSequenceProperty* channel, const ActionOf& actionOf) {
  if (!channel) return nullptr;
  Steps steps;
  float before = 0;
  for (CCBKeyframe* keyframe : channel->getKeyframes()) {
    // The delay is the gap to the keyframe before: times 0.5, 0.5 and 2 give a delay of 0.5, none,
    // and one of 1.5. It is added even when `actionOf` answers null, so a keyframe without an
    // action does not shift the later ones.
    addDelay(steps, keyframe->getTime() - std::exchange(before, keyframe->getTime()));
    if (FiniteTimeAction* action = actionOf(keyframe->getValue().listOrEmpty())) steps.pushBack(action);
  }
  return Sequence::create(steps);
}

// Null has two causes, a name that can't be played and values that don't suit the node. Callers
// have to leave such a step out.
ActionInterval* getKeyframeAction(const Node& node, const std::string& name, float seconds,
                                  const AnimatedProperty::Goal& goal) {
  const AnimatedProperty* property = AnimatedProperty::named(name);
  if (!property) log("CCBReader: Failed to create animation for property: %s", name.c_str());
  return property && property->suits(node, goal) ? property->action(asDuration(seconds), goal) : nullptr;
}

ActionInterval* getEaseAction(ActionInterval* action, const CCBKeyframe& from) {
  // An action that is itself a Sequence waits for its time and then switches, so there is no way
  // between two values that an easing could bend.
  const bool waitsAndSwitches = dynamic_cast<Sequence*>(action);
  return waitsAndSwitches ? action : eased(action, from.getEasingType(), from.getEasingOpt());
}

}  // namespace

CCBAnimationManager::CCBAnimationManager() = default;

CCBAnimationManager::~CCBAnimationManager() {
  // The callbacks in the root's clock hold their target, which may be the root itself. Stopping
  // them here breaks that circle.
  if (RefPtr<Node> root = rootNode.get()) entryOf(root).stop();
  // Nodes that were taken out of the document wait with their actions, which would keep them for ever.
  for (auto& [id, entry] : animated)
    if (entry.node && !entry.node->isRunning()) entry.stopStarted();
}

// ---- The document ----

void CCBAnimationManager::beginDocument(bool isScriptControlled) {
  // From here on hasDocument() is true, even before there is a root, so a reader takes a new
  // manager for its next document.
  documentBegun = true;
  scriptControlled = isScriptControlled;
}

// A target that is gone gives null as well, since the root and the owner are both held weakly.
Ref* CCBAnimationManager::getTarget(TargetType type) const {
  if (type == TargetType::DOCUMENT_ROOT) return rootNode.get();
  return type == TargetType::OWNER ? owner.get() : nullptr;
}

Node* CCBAnimationManager::getRootNode() const { return rootNode; }

void CCBAnimationManager::setRootNode(Node* node) {
  rootNode = node;
  for (auto* list : {&documentOutletNodes, &documentCallbackNodes})
    for (Listed& entry : *list) entry = listed(entry.node);
}

const Size& CCBAnimationManager::getContainerSize(Node* parent) const {
  return parent ? parent->getContentSize() : rootContainerSize;
}

// Makes an entry when the node has none yet, so the mark may come before any tracks.
void CCBAnimationManager::shareNode(Node* nestedRoot) { entryOf(nestedRoot).shared = true; }

// ---- For scripts ----

CCBAnimationManager::Listed CCBAnimationManager::listed(Node* node) const {
  return {node, node == rootNode ? nullptr : node};
}

std::vector<Node*> CCBAnimationManager::nodesOf(const std::vector<Listed>& list) {
  std::vector<Node*> nodes;
  for (const Listed& entry : list) nodes.push_back(entry.node);
  return nodes;
}

void CCBAnimationManager::addDocumentOutletNode(Node* node) { documentOutletNodes.push_back(listed(node)); }
std::vector<Node*> CCBAnimationManager::getDocumentOutletNodes() const { return nodesOf(documentOutletNodes); }
void CCBAnimationManager::addDocumentCallbackNode(Node* node) { documentCallbackNodes.push_back(listed(node)); }
std::vector<Node*> CCBAnimationManager::getDocumentCallbackNodes() const { return nodesOf(documentCallbackNodes); }

// The reader lists this text, a script registers its action under it and callbackOf looks it up,
// so a change of its form has to reach the scripts too.
std::string CCBAnimationManager::keyframeCallbackText(TargetType target, const std::string& name) {
  return std::to_string(int(target)) + ":" + name;
}

void CCBAnimationManager::setCallFuncForLuaCallbackNamed(CallFunc* action, const std::string& text) {
  if (action) keyframeCallFuncs.insert(text, action);
}

// ---- Tracks and base values ----

CCBAnimationManager::Animated& CCBAnimationManager::entryOf(Node* node) {
  // Makes the entry at first use, so the node must not be null; find() asks without making one. A
  // std::map leaves references to other entries valid when one is added, which
  // moveAnimationsFromNode relies on.
  Animated& entry = animated[node->objectId];
  entry.node = node;
  return entry;
}

const CCBAnimationManager::Animated* CCBAnimationManager::find(Node* node) const {
  const auto found = node ? animated.find(node->objectId) : animated.end();
  return found == animated.end() ? nullptr : &found->second;
}

void CCBAnimationManager::addNode(Node* node, Tracks tracks) {
  if (node) entryOf(node).tracks = std::move(tracks);
}

void CCBAnimationManager::setBaseValue(const Value& value, Node* node, const std::string& property) {
  if (node) entryOf(node).baseValues[property] = value;
}

void CCBAnimationManager::setObject(Ref* object, Node* node, const std::string& property) {
  if (node) entryOf(node).objects[property] = object;
}

const Value& CCBAnimationManager::getBaseValue(Node* node, const std::string& property) const {
  const Animated* entry = find(node);
  return entry ? valueOf(entry->baseValues, property) : Value::Null;
}

Ref* CCBAnimationManager::getObject(Node* node, const std::string& property) const {
  const Animated* entry = find(node);
  // Asks `contains` first, because at() throws for a missing key.
  return entry && entry->objects.contains(property) ? entry->objects.at(property).get() : nullptr;
}

void CCBAnimationManager::moveAnimationsFromNode(Node* from, Node* to) {
  if (!find(from) || !to || from == to) return;
  Animated& source = entryOf(from);
  Animated& destination = entryOf(to);
  if (!source.baseValues.empty()) destination.baseValues = std::exchange(source.baseValues, {});
  if (!source.objects.empty()) destination.objects = std::exchange(source.objects, {});
  if (!source.tracks.empty()) destination.tracks = std::exchange(source.tracks, {});
}

// ---- Sequences ----

int CCBAnimationManager::getSequenceId(const std::string& name) const {
  // Where two sequences share a name, the first in the list counts.
  const auto found = std::ranges::find(sequences, name, &CCBSequence::getName);
  return found == sequences.end() ? CCBSequence::NONE : (*found)->getSequenceId();
}

CCBSequence* CCBAnimationManager::getSequence(int id) const {
  const auto found = std::ranges::find(sequences, id, &CCBSequence::getSequenceId);
  return found == sequences.end() ? nullptr : *found;
}

float CCBAnimationManager::getSequenceDuration(const std::string& name) const {
  const CCBSequence* sequence = getSequence(getSequenceId(name));
  return sequence ? sequence->getDuration() : 0;
}

const char* CCBAnimationManager::getRunningSequenceName() const {
  return runningSequence ? runningSequence->getName() : nullptr;
}

// ---- Playing ----

void CCBAnimationManager::runAnimationsForSequenceIdTweenDuration(int id, float tween) {
  // Stopping actions may release the last other reference to the sequence, the root or this
  // manager, so all three are held until the start is done.
  const RefPtr<CCBSequence> sequence = getSequence(id);
  if (!sequence) return tellMistake("CCBAnimationManager: there is no sequence with the id " + std::to_string(id));
  const RefPtr<Node> root = rootNode.get();
  if (!root) return;
  const RefPtr<CCBAnimationManager> self(this);
  tween = asDuration(tween);

  // Raised before anything is stopped, so a finishSequence() that is under way in a callback sees
  // that its sequence is over.
  ++starts;
  // The loop below passes over entries without tracks, and the root may be one; its old clock has
  // to stop all the same.
  entryOf(root).stop();
  for (auto& [objectId, entry] : animated)
    if (const RefPtr<Node> node = entry.node.get(); node && !entry.tracks.empty()) runNode(entry, id, tween);
  // Has to follow the loop: if the root has tracks of its own, runNode() stops its actions first
  // and would take a clock that was already there with them.
  runClock(entryOf(root), *sequence, tween);
  runningSequence = sequence;
}

void CCBAnimationManager::runAnimationsForSequenceNamedTweenDuration(const std::string& name, float tween) {
  const int id = getSequenceId(name);
  if (id == CCBSequence::NONE) return tellMistake("CCBAnimationManager: there is no sequence named \"" + name + "\"");
  runAnimationsForSequenceIdTweenDuration(id, tween);
}

void CCBAnimationManager::stopAnimations() {
  const RefPtr<CCBAnimationManager> self(this);
  ++starts;
  runningSequence = nullptr;
  // Unlike a start, this leaves actions from elsewhere running even on nodes that are not shared.
  for (auto& [objectId, entry] : animated) entry.stopStarted();
  // The inner manager is not the user object of the common root, so it is reached through here.
  if (inner) inner->stopAnimations();
}

Sequence* CCBAnimationManager::actionForCallbackChannel(CCBSequenceProperty* channel) {
  // Handlers and script actions are looked up now, while the channel is built, and not when the
  // keyframe's time comes.
  return channelAction(channel, [this](const ValueVector& keyframe) { return callbackOf(keyframe); });
}

Sequence* CCBAnimationManager::actionForSoundChannel(CCBSequenceProperty* channel) {
  return channelAction(channel, [](const ValueVector& keyframe) {
    return keyframe.empty() ? nullptr : CCBSoundEffect::create(keyframe[0].asString());
  });
}

void CCBAnimationManager::setDelegate(CCBAnimationManagerDelegate* value) {
  delegate = value;
  // A delegate that is a Ref is kept alive. Any other has to be taken off with null before it
  // goes.
  keptDelegate = dynamic_cast<Ref*>(value);
}

void CCBAnimationManager::sequenceCompleted() {
  const RefPtr<CCBAnimationManager> self(this);
  // Cleared first, so a second call for the same end does nothing, and the chained sequence can
  // enter itself as the running one.
  const RefPtr<CCBSequence> completed = std::exchange(runningSequence, nullptr);
  if (!completed) return;
  lastCompletedSequenceName = completed->getName();
  if (const int next = completed->getChainedSequenceId(); next != CCBSequence::NONE)
    runAnimationsForSequenceIdTweenDuration(next, 0);
  // Holds the delegate through its own call, in which it may set another one.
  const RefPtr<Ref> told = keptDelegate;
  if (delegate) delegate->sequenceCompletedNamed(completed->getName());
}

// ---- The actions of one node ----

void CCBAnimationManager::Animated::run(Action* action) {
  if (!action) return;
  // Held weakly, so an action that has ended is not kept by this list.
  started.emplace_back(action);
  node->runAction(action);
}

void CCBAnimationManager::Animated::stopStarted() {
  // The node is held while its actions go, since one of them may have kept it. The list is emptied
  // before the first action is stopped.
  if (const RefPtr<Node> kept = node.get())
    for (Action* action : std::exchange(started, {})) kept->stopAction(action);
}

void CCBAnimationManager::Animated::stop() {
  // A nested root is moved by two managers, its own and that of the document around it; stopping
  // all actions would end the timeline of the other.
  if (shared) return stopStarted();
  started.clear();
  // Expects a living node. Actions that other code started on it end here too.
  node->stopAllActions();
}

void CCBAnimationManager::runNode(Animated& entry, int sequenceId, float tween) {
  entry.stop();
  const auto found = entry.tracks.find(sequenceId);
  const auto* tracks = found == entry.tracks.end() ? nullptr : &found->second;
  if (tracks)
    for (const auto& [name, track] : *tracks) {
      // The first frame and the rest of the track are separate actions that run side by side; the
      // second waits until the first is through.
      setFirstFrame(entry, track, tween);
      runTrack(entry, track, tween);
    }
  // What another sequence has moved goes back.
  for (const auto& [name, value] : entry.baseValues)
    if (!tracks || !tracks->contains(name)) setAnimatedProperty(entry, name, value, nullptr, tween);
  for (const auto& [name, object] : entry.objects)
    if (!tracks || !tracks->contains(name)) setAnimatedProperty(entry, name, Value::Null, object, tween);
}

void CCBAnimationManager::setFirstFrame(Animated& entry, CCBSequenceProperty* track, float tween) {
  const std::string name = track->getName();
  if (!track->getKeyframes().empty()) {
    const CCBKeyframe* first = track->getKeyframes().front();
    return setAnimatedProperty(entry, name, first->getValue(), first->getObject(), tween);
  }
  // A track without keyframes still counts as a track in runNode(), which then leaves out the base
  // value, so it is applied here. With neither value nor object the property stays as it is.
  const Value& value = getBaseValue(entry.node, name);
  Ref* object = getObject(entry.node, name);
  if (object || !value.isNull()) setAnimatedProperty(entry, name, value, object, tween);
}

void CCBAnimationManager::runTrack(Animated& entry, CCBSequenceProperty* track, float tween) {
  const Vector<CCBKeyframe*>& keyframes = track->getKeyframes();
  // One keyframe is fully dealt with by setFirstFrame().
  if (keyframes.size() < 2) return;
  const std::string name = track->getName();
  Steps steps;
  // The first keyframe is already in place, so the node rests until its time, put off by the
  // tween. With keyframes at 0.5 and 1.5 and a tween of 0.25 it waits 0.75 and then moves for 1
  // second.
  addDelay(steps, asDuration(keyframes.front()->getTime()) + tween);
  for (std::ptrdiff_t i = 1; i < keyframes.size(); ++i) {
    const CCBKeyframe& from = *keyframes[i - 1];
    const CCBKeyframe& to = *keyframes[i];
    const auto goal = goalOf(entry.node, name, to.getValue(), to.getObject());
    // The easing comes from the keyframe where the step begins, the value from the one where it
    // ends.
    if (ActionInterval* action = getKeyframeAction(*entry.node, name, to.getTime() - from.getTime(), goal))
      steps.pushBack(getEaseAction(action, from));
  }
  entry.run(Sequence::create(steps));
}

void CCBAnimationManager::setAnimatedProperty(Animated& entry, const std::string& name, const Value& value, Ref* object,
                                              float tween) {
  const auto goal = goalOf(entry.node, name, value, object);
  // Without a tween the value is set directly and no action is made, so the node shows its first
  // frame at once.
  if (tween > 0) return entry.run(getKeyframeAction(*entry.node, name, tween, goal));
  const AnimatedProperty* property = AnimatedProperty::named(name);
  if (!property) return log("unsupported property name is %s", name.c_str());
  if (property->suits(*entry.node, goal)) property->set(*entry.node, goal);
}

AnimatedProperty::Goal CCBAnimationManager::goalOf(Node* node, const std::string& name, const Value& value,
                                                   Ref* object) const {
  // The unit comes from the base value and not from the keyframe: a base of 10, 20, 1 gives unit
  // 1, while one with two numbers, or none, gives 0.
  const ValueVector& base = getBaseValue(node, name).listOrEmpty();  // x, y, unit
  // The goal refers to `value` without copying it, so it has to be used up while that value lives.
  return {value, object, base.size() > 2 ? base[2].asInt() : 0, getContainerSize(node->getParent())};
}

// ---- The actions of the root: callbacks, sounds and the end ----

void CCBAnimationManager::runClock(Animated& root, const CCBSequence& sequence, float tween) {
  Sequence* callbacks = actionForCallbackChannel(sequence.getCallbackChannel());
  // Where not all actions were stopped, a new one has its first step in this very frame: a callback at time 0 that
  // starts its sequence again would never let the frame end.
  if (callbacks && root.shared) callbacks = Sequence::create(DelayTime::create(0), callbacks);
  // Kept after the wrapping above, so finishSequence() steps the very action that the root runs.
  runningChannels[0] = callbacks;
  runningChannels[1] = actionForSoundChannel(sequence.getSoundChannel());
  for (Action* channel : runningChannels) root.run(channel);

  // The end comes last, since a chained sequence stops the other two.
  auto* end = CallFunc::create([manager = WeakPtr(this)] {
    // The root holds this action and also owns the manager, so a strong reference here would keep
    // both for ever.
    if (const RefPtr<CCBAnimationManager> kept = manager.get()) kept->finishSequence();
  });
  // Put off by the tween like the tracks: a duration of 2 with a tween of 0.5 ends after 2.5
  // seconds.
  root.run(Sequence::create(DelayTime::create(asDuration(sequence.getDuration()) + tween), end));
}

CallFunc* CCBAnimationManager::callbackOf(const ValueVector& keyframe) {
  if (keyframe.size() < 2) return nullptr;
  const std::string name = keyframe[0].asString();
  const auto type = TargetType(keyframe[1].asInt());
  if (scriptControlled) {
    // A keyframe for which no action is registered is left out. The others get a clone, as several
    // keyframes may share one text and an action can't stand in two places.
    const CallFunc* action = keyframeCallFuncs.at(keyframeCallbackText(type, name));
    return action ? static_cast<CallFunc*>(action->clone()) : nullptr;
  }
  const RefPtr<Ref> target = getTarget(type);
  auto* resolver = dynamic_cast<CCBSelectorResolver*>(target.get());
  const auto handler = resolver && !name.empty() ? resolver->resolveCallFuncSelector(target, name.c_str()) : nullptr;
  // The action keeps its target alive until it is released, so the handler can't meet an object
  // that is gone.
  return handler ? CallFuncN::create([target, handler](Node* sender) { (target->*handler)(sender); }) : nullptr;
}

void CCBAnimationManager::finishSequence() {
  // A callback may start another sequence, or remove the document with all its actions.
  const auto goesOn = [&, start = starts] {
    // The end itself runs at the root, so a root without running actions means that they were
    // taken away meanwhile.
    return starts == start && rootNode && rootNode->getNumberOfRunningActions() > 0;
  };
  // The delays of a channel may add up to a little more than the time of a keyframe that stands at the very end.
  constexpr float rounding = 0.001f;
  // Held strongly, since stepping the first channel may stop and release both.
  const RefPtr<Action> channels[] = {runningChannels[0].get(), runningChannels[1].get()};
  for (Action* channel : channels)
    if (channel && channel->getTarget() && goesOn()) channel->step(rounding);
  // If a late callback has begun another sequence, the old one is not reported as completed, and
  // its chained sequence does not start over the new one.
  if (goesOn()) sequenceCompleted();
}

}  // namespace scenebuilder
