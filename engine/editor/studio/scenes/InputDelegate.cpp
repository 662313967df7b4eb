/*
 * Connects an object's input handlers to the event dispatcher. Each kind of input has one listener
 * field, which is also its on/off state, and listen() is the one place that swaps a field and
 * updates the dispatcher. The listeners' callbacks come from forwardTo() and hold a plain pointer
 * to the delegate, so the destructor has to take them all out. Touch mode and priority are stored
 * while touches are off and take effect when they are turned on.
 */
#include "engine/editor/studio/scenes/InputDelegate.h"

#include <utility>

#include "engine/director/Director.h"
#include "engine/events/EventDispatcher.h"
#include "engine/events/EventListenerAcceleration.h"
#include "engine/events/EventListenerKeyboard.h"
#include "engine/events/EventListenerTouchAllAtOnce.h"
#include "engine/events/EventListenerTouchOneByOne.h"
#include "engine/platform/Device.h"

namespace studio {

using namespace engine;

namespace {

// A listener's callback that calls a handler, which may let go of the object meanwhile.
template <class Result, class... Arguments>
auto forwardTo(InputDelegate* delegate, Result (InputDelegate::*handler)(Arguments...)) {
  // The handlers are virtual, so the call through the member pointer reaches the override. The
  // cast gives null for a delegate that is no Ref, and then nothing is retained.
  return [delegate, handler](Arguments... arguments) {
    const RefPtr<Ref> kept = dynamic_cast<Ref*>(delegate);
    return (delegate->*handler)(arguments...);
  };
}

// Puts a listener, or none, in the place of the field's.
void listen(RefPtr<EventListener>& field, EventListener* listener, int priority = -1) {
  // Keeps the old listener alive until the dispatcher has removed it. The field changes even when
  // there is no director, so the on/off state stays right.
  const RefPtr<EventListener> former = std::exchange(field, listener);
  if (!Director::hasInstance()) return;  // a script may keep a controller beyond the director's end
  EventDispatcher* dispatcher = Director::getInstance()->getEventDispatcher();
  dispatcher->removeEventListener(former);
  if (listener) dispatcher->addEventListenerWithFixedPriority(listener, priority);
}

}  // namespace

InputDelegate::InputDelegate() = default;

InputDelegate::~InputDelegate() {
  // Swaps the fields directly, as the virtual setters would not reach an override from a
  // destructor.
  for (auto* field : {&touchListener, &keyboardListener, &accelerometerListener}) listen(*field, nullptr);
  Device::setAccelerometerEnabled(false);
}

// ---- Touches ----

void InputDelegate::setTouchEnabled(bool enabled) {
  // Does nothing when the state is already the one asked for, so a second call doesn't register a
  // second listener.
  if (enabled != bool(touchListener)) listen(touchListener, enabled ? createTouchListener() : nullptr, touchPriority);
}

void InputDelegate::setTouchMode(TouchMode mode) {
  // exchange() returns the former mode, so setting the same one again keeps the listener.
  if (std::exchange(touchMode, mode) != mode) renewTouchListener();
}

void InputDelegate::setTouchPriority(int priority) {
  if (std::exchange(touchPriority, priority) != priority) renewTouchListener();
}

// Mode and priority are fixed when a listener is made and registered, so a change needs a new one.
// While touches are off there is nothing to renew.
void InputDelegate::renewTouchListener() {
  if (touchListener) listen(touchListener, createTouchListener(), touchPriority);
}

// Only creates the listener for the current mode; the caller must pass it to listen(), which
// stores and registers it.
EventListener* InputDelegate::createTouchListener() {
  if (touchMode == TouchMode::ONE_BY_ONE) {
    auto* listener = EventListenerTouchOneByOne::create();
    listener->setSwallowTouches(true);
    listener->onTouchBegan = forwardTo(this, &InputDelegate::onTouchBegan);
    listener->onTouchMoved = forwardTo(this, &InputDelegate::onTouchMoved);
    listener->onTouchEnded = forwardTo(this, &InputDelegate::onTouchEnded);
    listener->onTouchCancelled = forwardTo(this, &InputDelegate::onTouchCancelled);
    return listener;
  }
  auto* listener = EventListenerTouchAllAtOnce::create();
  listener->onTouchesBegan = forwardTo(this, &InputDelegate::onTouchesBegan);
  listener->onTouchesMoved = forwardTo(this, &InputDelegate::onTouchesMoved);
  listener->onTouchesEnded = forwardTo(this, &InputDelegate::onTouchesEnded);
  listener->onTouchesCancelled = forwardTo(this, &InputDelegate::onTouchesCancelled);
  return listener;
}

// ---- Keys ----

void InputDelegate::setKeypadEnabled(bool enabled) {
  if (enabled == bool(keyboardListener)) return;
  if (!enabled) return listen(keyboardListener, nullptr);
  auto* listener = EventListenerKeyboard::create();
  listener->onKeyPressed = forwardTo(this, &InputDelegate::onKeyPressed);
  listener->onKeyReleased = forwardTo(this, &InputDelegate::onKeyReleased);
  listen(keyboardListener, listener);
}

// ---- Accelerometer ----

void InputDelegate::setAccelerometerEnabled(bool enabled) {
  // Returns before the device is touched, so repeating a state doesn't switch the shared
  // accelerometer again.
  if (enabled == bool(accelerometerListener)) return;
  Device::setAccelerometerEnabled(enabled);
  listen(accelerometerListener,
         enabled ? EventListenerAcceleration::create(forwardTo(this, &InputDelegate::onAcceleration)) : nullptr);
}

}  // namespace studio
