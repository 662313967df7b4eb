// What happens to a node in a running scene: entering and leaving, actions, timers, components, colours.
#include "engine/events/EventDispatcher.h"
#include "engine/foundation/base/ScriptEngineManager.h"
#include "engine/foundation/base/log.h"
#include "engine/foundation/time/Scheduler.h"
#include "engine/scene/core/Action.h"
#include "engine/scene/core/ActionManager.h"
#include "engine/scene/core/ComponentContainer.h"
#include "engine/scene/core/Scene.h"

namespace engine {

// ---- Life cycle ----
//
// The way of a node into a running scene, out and round again:
//
//   state     begins with                           who hears of it then
//   OUTSIDE   made, or all have heard of its exit   its script, when a cleanup is due
//   ENTERING  onEnter                               its callback, its children
//   ENTERED   resume: from here on it runs          children that handlers have added meanwhile
//   INSIDE    all of them have entered              its script, its inner children
//   LEAVING   onExit                                its callback
//   STOPPED   pause: it runs no more                its children
//   TOLD      all of them have left                 its script, its inner children
//
// Handlers may add and remove nodes, and drop the last reference to the node itself. One that is moved or removed on
// its way in or out goes that way to its end, and only then to where it belongs by now: see enter.

namespace {

void call(const std::function<void()>& callback) {
  if (!callback) return;
  std::function<void()> copy = callback;  // it may replace itself
  copy();
}

}  // namespace

void Node::tellScript(int action) {
  // Without an id no script has ever seen the node, so none listens to it.
  if (scriptType == ScriptEngineProtocol::LUA && luaId) ScriptEngineManager::sendNodeEvent(this, action);
}

// For scripts of another kind, which a game's own C++ may bring. They are asked before the node does its work. One that
// takes over calls the same function again when it wants that work done.
bool Node::scriptTakesOver(int action) {
  return scriptType == ScriptEngineProtocol::JAVASCRIPT &&
         ScriptEngineManager::sendNodeEventUnlessCalledFromScript(this, action);
}

// To the next state, unless a handler that heard of this one has led the node on already.
void Node::goOn(Life from, Life to) {
  if (life == from) life = to;
}

// Lets a child enter if its owner runs or is entering: handlers may have moved either of them, and may do so again
// while the child enters. One that is still leaving is left alone, and whoever made it leave calls this again.
void Node::enter(Node* child) {
  auto runningOwner = [child]() -> const Node* {
    const Node* owner = child->siblings ? child->siblings->getOwner() : nullptr;
    return owner && owner->life >= Life::ENTERING ? owner : nullptr;
  };
  if (child->life != Life::OUTSIDE || !runningOwner()) return;
  child->onEnter();
  if (!child->isRunning()) return;
  if (const Node* owner = runningOwner()) {
    child->cleanupDue = false;  // a node above it was removed, and has come back
    if (owner->isTransitionFinished && !child->isTransitionFinished) child->onEnterTransitionDidFinish();
  } else {
    child->onExit();
    enter(child);
  }
}

void Node::onEnter() {
  RefPtr<Node> self(this);
  life = Life::ENTERING;
  if (callbacks) call(callbacks->enter);
  if (scriptTakesOver(NODE_ENTER)) return goOn(Life::ENTERING, Life::OUTSIDE);
  isTransitionFinished = exitStarted = false;
  children.walk(enter);
  resume();
  life = Life::ENTERED;
  auto& all = children.all();
  if (std::any_of(all.begin(), all.end(), [](Node* child) { return !child->isRunning(); })) children.walk(enter);
  goOn(Life::ENTERED, Life::INSIDE);
  tellScript(NODE_ENTER);
  if (ChildList* inner = innerChildren(); inner && isRunning()) inner->walk(enter);
}

void Node::onEnterTransitionDidFinish() {
  RefPtr<Node> self(this);
  if (callbacks) call(callbacks->enterTransitionDidFinish);
  if (scriptTakesOver(NODE_ENTER_TRANSITION_FINISHED)) return;
  isTransitionFinished = true;
  auto finish = [](Node* child) {
    if (child->life == Life::INSIDE && !child->isTransitionFinished) child->onEnterTransitionDidFinish();
  };
  children.walk(finish);
  if (life != Life::INSIDE) return;  // a handler has taken it out
  tellScript(NODE_ENTER_TRANSITION_FINISHED);
  if (ChildList* inner = innerChildren()) inner->walk(finish);
}

void Node::onExitTransitionDidStart() {
  if (life != Life::INSIDE || std::exchange(exitStarted, true)) return;
  RefPtr<Node> self(this);
  if (callbacks) call(callbacks->exitTransitionDidStart);
  if (scriptTakesOver(NODE_EXIT_TRANSITION_STARTED)) return;
  auto start = [](Node* child) { child->onExitTransitionDidStart(); };
  children.walk(start);
  if (life != Life::INSIDE) return;  // a handler has taken it out
  tellScript(NODE_EXIT_TRANSITION_STARTED);
  if (ChildList* inner = innerChildren()) inner->walk(start);
}

void Node::onExit() {
  RefPtr<Node> self(this);
  life = Life::LEAVING;
  if (callbacks) call(callbacks->exit);
  if (scriptTakesOver(NODE_EXIT)) {
    goOn(Life::LEAVING, Life::INSIDE);
  } else {
    pause();
    life = Life::STOPPED;
    tellExit();
    goOn(Life::TOLD, Life::OUTSIDE);
  }
  if (std::exchange(cleanupDue, false)) cleanup();
}

// The children hear of it first. When a handler of theirs removes this very node, detach() calls this again, so that
// the node has heard of its exit before it is out.
void Node::tellExit() {
  auto exitIfInside = [](Node* child) {
    if (child->life == Life::STOPPED) child->tellExit();
    if (child->life != Life::INSIDE) return;
    child->onExit();
    enter(child);
  };
  children.walk(exitIfInside);
  if (life != Life::STOPPED) return;
  life = Life::TOLD;
  tellScript(NODE_EXIT);
  if (ChildList* inner = innerChildren()) inner->walk(exitIfInside);
}

void Node::cleanup() {
  RefPtr<Node> self(this);
  const bool wasRunning = isRunning();
  actionManager->removeAllActionsFromTarget(this);
  scheduler->unscheduleAllForTarget(this);
  if (std::exchange(cleaningUp, true)) return;
  if (scriptType == ScriptEngineProtocol::JAVASCRIPT) ScriptEngineManager::sendNodeEvent(this, NODE_CLEANUP);
  tellScript(NODE_CLEANUP);
  auto clean = [wasRunning](Node* child) {
    if (wasRunning || child->life != Life::INSIDE) child->cleanupOnceOut();  // else a handler has put it back
  };
  children.walk(clean);
  if (ChildList* inner = innerChildren()) inner->walk(clean);
  cleaningUp = false;
}

// A node that a handler removes in the middle of its entering or exit goes that way to its end first. Then onExit()
// cleans up.
void Node::cleanupOnceOut() {
  if (life == Life::OUTSIDE || life == Life::INSIDE || life == Life::TOLD)
    cleanup();
  else
    cleanupDue = true;
}

Node::LifeCycleCallbacks& Node::lifeCycleCallbacks() {
  if (!callbacks) callbacks = std::make_unique<LifeCycleCallbacks>();
  return *callbacks;
}

void Node::setOnEnterCallback(const std::function<void()>& callback) { lifeCycleCallbacks().enter = callback; }

void Node::setOnExitCallback(const std::function<void()>& callback) { lifeCycleCallbacks().exit = callback; }

void Node::setonEnterTransitionDidFinishCallback(const std::function<void()>& callback) {
  lifeCycleCallbacks().enterTransitionDidFinish = callback;
}

void Node::setonExitTransitionDidStartCallback(const std::function<void()>& callback) {
  lifeCycleCallbacks().exitTransitionDidStart = callback;
}

// ---- Actions ----

Action* Node::runAction(Action* action) {
  if (action)
    actionManager->addAction(action, this, !isRunning());
  else
    log("Node::runAction: there is no action");
  return action;
}

void Node::stopAllActions() { actionManager->removeAllActionsFromTarget(this); }
void Node::stopAction(Action* action) { actionManager->removeAction(action); }
void Node::stopActionByTag(int tag) { actionManager->removeActionByTag(tag, this); }
void Node::stopAllActionsByTag(int tag) { actionManager->removeAllActionsByTag(tag, this); }
Action* Node::getActionByTag(int tag) const { return actionManager->getActionByTag(tag, this); }
std::ptrdiff_t Node::getNumberOfRunningActions() const {
  return actionManager->getNumberOfRunningActionsInTarget(this);
}

// ---- Timers ----

void Node::update(float delta) {
  if (updateScriptHandler) {
    ScriptScheduleEventData data{updateScriptHandler, delta};
    if (auto* engine = ScriptEngineManager::getScriptEngine()) engine->sendEvent({SCHEDULE_EVENT, &data});
  }
  if (componentContainer && !componentContainer->isEmpty()) componentContainer->visit(delta);
}

void Node::scheduleUpdateWithPriority(int priority) { scheduler->scheduleUpdate(this, priority, !isRunning()); }

void Node::scheduleUpdateWithPriorityLua(int handler, int priority) {
  unscheduleUpdate();
  updateScriptHandler = handler;
  scheduler->scheduleUpdate(this, priority, !isRunning());
}

void Node::unscheduleUpdate() {
  scheduler->unscheduleUpdate(this);
  int handler = std::exchange(updateScriptHandler, 0);
  if (auto* engine = ScriptEngineManager::getScriptEngine(); engine && handler) engine->removeScriptHandler(handler);
}

void Node::schedule(const Selector& selector, float interval, unsigned repeat, float delay) {
  scheduler->schedule(selector, this, interval, repeat, delay, !isRunning());
}

void Node::unschedule(const Selector& selector) { scheduler->unschedule(selector, this); }
void Node::unscheduleAllCallbacks() { scheduler->unscheduleAllForTarget(this); }
bool Node::isScheduled(const std::string& key) const { return scheduler->isScheduled(key, this); }

void Node::resume() {
  scheduler->resumeTarget(this);
  actionManager->resumeTarget(this);
  eventDispatcher->resumeEventListenersForTarget(this, false);
}

void Node::pause() {
  scheduler->pauseTarget(this);
  actionManager->pauseTarget(this);
  eventDispatcher->pauseEventListenersForTarget(this, false);
}

// ---- Services ----

void Node::setScheduler(Scheduler* value) {
  if (!value || scheduler == value) return;
  scheduler->unscheduleAllForTarget(this);
  scheduler = value;
}

void Node::setActionManager(ActionManager* value) {
  if (!value || actionManager == value) return;
  actionManager->removeAllActionsFromTarget(this);
  actionManager = value;
}

void Node::setEventDispatcher(EventDispatcher* value) {
  if (!value || eventDispatcher == value) return;
  eventDispatcher->removeEventListenersForTarget(this, false);
  eventDispatcher = value;
}

// ---- Components ----

Component* Node::getComponent(const std::string& name) const {
  return componentContainer ? componentContainer->get(name) : nullptr;
}

bool Node::addComponent(Component* component) {
  if (!componentContainer) componentContainer = std::make_unique<ComponentContainer>(this);
  return componentContainer->add(component);
}

bool Node::removeComponent(const std::string& name) { return componentContainer && componentContainer->remove(name); }

bool Node::removeComponent(Component* component) { return componentContainer && componentContainer->remove(component); }

void Node::removeAllComponents() {
  if (componentContainer) componentContainer->removeAll();
}

// ---- Colour and opacity ----

namespace {

std::uint8_t times(std::uint8_t a, std::uint8_t b) { return std::uint8_t(a * b / 255); }

}  // namespace

Color4B Node::vertexColor() const {
  const std::uint8_t strength = isOpacityModifyRGB() ? displayedOpacity : 255;
  return {times(displayedColor.r, strength), times(displayedColor.g, strength), times(displayedColor.b, strength),
          displayedOpacity};
}

void Node::setOpacity(std::uint8_t opacity) {
  realOpacity = displayedOpacity = opacity;
  updateCascadeOpacity();
}

void Node::updateCascadeOpacity() {
  updateDisplayedOpacity(parent && parent->isCascadeOpacityEnabled() ? parent->getDisplayedOpacity() : 255);
}

void Node::updateDisplayedOpacity(std::uint8_t parentOpacity) {
  displayedOpacity = times(realOpacity, parentOpacity);
  updateColor();
  if (cascadeOpacityEnabled)
    for (Node* child : children.all()) child->updateDisplayedOpacity(displayedOpacity);
  if (ChildList* inner = innerChildren())
    for (Node* child : inner->all()) child->updateDisplayedOpacity(displayedOpacity);
}

void Node::setCascadeOpacityEnabled(bool enabled) {
  if (cascadeOpacityEnabled == enabled) return;
  cascadeOpacityEnabled = enabled;
  enabled ? updateCascadeOpacity() : disableCascadeOpacity();
}

void Node::disableCascadeOpacity() {
  displayedOpacity = realOpacity;
  for (Node* child : children.all()) child->updateDisplayedOpacity(255);
  if (ChildList* inner = innerChildren())
    for (Node* child : inner->all()) child->updateDisplayedOpacity(255);
}

void Node::setColor(const Color3B& color) {
  realColor = displayedColor = color;
  updateCascadeColor();
}

void Node::updateCascadeColor() {
  updateDisplayedColor(parent && parent->isCascadeColorEnabled() ? parent->getDisplayedColor() : Color3B::WHITE);
}

void Node::updateDisplayedColor(const Color3B& parentColor) {
  displayedColor = {times(realColor.r, parentColor.r), times(realColor.g, parentColor.g),
                    times(realColor.b, parentColor.b)};
  updateColor();
  if (cascadeColorEnabled)
    for (Node* child : children.all()) child->updateDisplayedColor(displayedColor);
  if (ChildList* inner = innerChildren())
    for (Node* child : inner->all()) child->updateDisplayedColor(displayedColor);
}

void Node::setCascadeColorEnabled(bool enabled) {
  if (cascadeColorEnabled == enabled) return;
  cascadeColorEnabled = enabled;
  enabled ? updateCascadeColor() : disableCascadeColor();
}

void Node::disableCascadeColor() {
  for (Node* child : children.all()) child->updateDisplayedColor(Color3B::WHITE);
  if (ChildList* inner = innerChildren())
    for (Node* child : inner->all()) child->updateDisplayedColor(Color3B::WHITE);
}

}  // namespace engine
