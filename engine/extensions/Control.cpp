#include "engine/extensions/Control.h"

#include <bit>
#include <cassert>

#include "engine/events/EventDispatcher.h"
#include "engine/events/EventListenerTouchOneByOne.h"
#include "engine/extensions/ControlHelper.h"
#include "engine/foundation/base/ScriptEngineManager.h"
#include "engine/foundation/base/make.h"
#include "engine/scene/core/touchReach.h"

namespace engine::extension {

Control* Control::create() { return make<Control>(); }

bool Control::init() {
  if (!Layer::init()) return false;
  setEnabled(true);
  setSelected(false);
  setHighlighted(false);
  auto* listener = ControlHelper::listenToTouches(this);
  listener->setSwallowTouches(true);
  listener->letGo = [this](Touch*, Event*) { interrupt(); };
  return true;
}

// ---- State ----

void Control::setEnabled(bool value) {
  enabled = value;
  state = enabled ? ControlStateKind::NORMAL : ControlStateKind::DISABLED;
  needsLayout();
}

void Control::setSelected(bool value) {
  selected = value;
  needsLayout();
}

void Control::setHighlighted(bool value) {
  highlighted = value;
  needsLayout();
}

bool Control::hasVisibleParents() const { return isShown(getParent()); }

void Control::setOpacityModifyRGB(bool modify) {
  opacityModifyRGB = modify;
  for (Node* child : getChildren()) child->setOpacityModifyRGB(modify);
}

// ---- Events ----

void Control::sendActionsForControlEvents(ControlEventBits events) {
  RefPtr<Control> self(this);
  for (int bit = 0; bit < CONTROL_EVENT_COUNT; ++bit) {
    if (!hasBit(events, bit)) continue;
    const Vector<Invocation*> invocations = dispatchTable[bit];  // an action may add and remove others
    for (Invocation* invocation : invocations) invocation->invoke(this);

    ScriptEngineProtocol* scripts = ScriptEngineManager::getScriptEngine();
    if (!scripts || scriptType != ScriptEngineProtocol::LUA) continue;
    int set = int(events);
    ScriptObjectEventData data{this, &set};
    scripts->sendEvent({CONTROL_EVENT, &data});
  }
}

void Control::addTargetForControlEvents(Ref* target, ControlHandler action, ControlEventBits events) {
  for (int bit = 0; bit < CONTROL_EVENT_COUNT; ++bit)
    if (hasBit(events, bit))
      dispatchTable[bit].pushBack(Invocation::create(target, action, ControlEventBits(1 << bit)));
}

void Control::removeTargetForControlEvents(Ref* target, ControlHandler action, ControlEventBits events) {
  for (int bit = 0; bit < CONTROL_EVENT_COUNT; ++bit)
    if (hasBit(events, bit)) removeTargetForControlEvent(target, action, ControlEventBits(1 << bit));
}

void Control::removeTargetForControlEvent(Ref* target, ControlHandler action, ControlEventBits event) {
  Vector<Invocation*>& list = dispatchListForControlEvent(event);
  for (auto i = list.size(); i-- > 0;)
    if ((!target || list[i]->getTarget() == target) && (!action || list[i]->getAction() == action)) list.erase(i);
}

Vector<Invocation*>& Control::dispatchListForControlEvent(ControlEventBits event) {
  assert(std::has_single_bit(unsigned(event)));
  return dispatchTable.at(std::countr_zero(unsigned(event)));
}

// ---- Touches ----

Vec2 Control::getTouchLocation(Touch* touch) const { return convertTouchToNodeSpace(touch); }

bool Control::isTouchInside(Touch* touch) const {
  return isPointIn(touch->getLocation(), this, {{}, getContentSize()});
}

bool Control::takesTouches() const { return isEnabled() && isShown(this); }

bool Control::onTouchBegan(Touch* touch, Event*) {
  if (!takesTouches() || !claims(touch) || !isWithinReach(this, touch->getLocation())) return false;
  RefPtr<Control> self(this);
  finger = Finger::DOWN;
  hold();
  beginTracking(touch);
  return true;
}

void Control::onTouchMoved(Touch* touch, Event*) {
  RefPtr<Control> self(this);
  if (finger == Finger::LOST) return;
  if (!takesTouches()) {
    finger = Finger::LOST;
    return letGo();
  }
  if (std::exchange(finger, Finger::DOWN) == Finger::INTERRUPTED) hold();  // as after a change of parent
  continueTracking(touch);
}

void Control::onTouchEnded(Touch* touch, Event*) {
  RefPtr<Control> self(this);
  const bool pressed = finger != Finger::LOST && isEnabled() && isStillPressedBy(this, touch);
  finger = Finger::NONE;
  pressed ? endTracking(touch) : loseTracking(touch);
}

void Control::onTouchCancelled(Touch* touch, Event*) {
  RefPtr<Control> self(this);
  // This also tells of a finger that was lifted while the control was paused or the dispatcher disabled.
  const bool pressed = finger == Finger::DOWN && eventDispatcher->isEnabled();
  finger = Finger::NONE;
  pressed ? cancelTracking(touch) : loseTracking(touch);
}

void Control::pause() {
  Layer::pause();
  interrupt();
}

void Control::interrupt() {
  if (finger != Finger::DOWN) return;
  finger = Finger::INTERRUPTED;
  letGo();
}

void Control::visit(Renderer* renderer, const Mat4& parentTransform, unsigned parentFlags) {
  if (visitTree(renderer, parentTransform, parentFlags)) rest(typeid(Control));
}

}  // namespace engine::extension
