#include "engine/scene/layer/LayerInput.h"

#include <utility>

#include "engine/events/EventDispatcher.h"
#include "engine/events/EventListenerAcceleration.h"
#include "engine/events/EventListenerKeyboard.h"
#include "engine/events/EventListenerTouchAllAtOnce.h"
#include "engine/events/EventListenerTouchOneByOne.h"
#include "engine/platform/Device.h"
#include "engine/scene/layer/Layer.h"

namespace engine {

// ---- Listeners ----

LayerInput::Registration::Registration() = default;
LayerInput::Registration::~Registration() { end(); }

bool LayerInput::Registration::isListening() const { return listener && listener->isRegistered(); }

void LayerInput::Registration::begin(Layer* layer, EventListener* next, int priority) {
  end();
  listener = next;
  dispatcher = layer->getEventDispatcher();
  if (priority != 0)
    dispatcher->addEventListenerWithFixedPriority(listener, priority);
  else
    dispatcher->addEventListenerWithSceneGraphPriority(listener, layer);
}

void LayerInput::Registration::end() {
  if (listener) dispatcher->removeEventListener(listener);
  listener = nullptr;
  dispatcher = nullptr;
}

// A listener's callback. It brings what it hears to the handler of the layer's class, or past it to the script.
template <class Result, class Heard>
auto LayerInput::calls(Result (Layer::*handler)(Heard, Event*), Phase phase) {
  return [this, handler, phase](Heard heard, Event* event) {
    RefPtr<Layer> kept = layer;  // a handler may let go of it
    return ofScript ? static_cast<Result>(layer->tellScript(phase, heard, event)) : (layer->*handler)(heard, event);
  };
}

// ---- Settings ----

void LayerInput::setTouches(const Touches& touches) {
  const bool same = std::exchange(settings.touches, touches) == touches;
  if (same && touch.isListening() == touches.enabled) return;
  if (!touches.enabled) return touch.end();
  std::function<void(Touch*, Event*)> letGo;
  if (ofScript) letGo = [](Touch*, Event*) {};  // a script has one function for all phases
  if (touches.mode == 0) {
    auto* listener = EventListenerTouchAllAtOnce::create();
    listener->onTouchesBegan = calls(&Layer::onTouchesBegan, BEGAN);
    listener->onTouchesMoved = calls(&Layer::onTouchesMoved, MOVED);
    listener->onTouchesEnded = calls(&Layer::onTouchesEnded, ENDED);
    listener->onTouchesCancelled = calls(&Layer::onTouchesCancelled, CANCELLED);
    listener->letGo = letGo;
    return touch.begin(layer, listener, touches.priority);
  }
  auto* listener = EventListenerTouchOneByOne::create();
  listener->setSwallowTouches(touches.swallows);
  listener->onTouchBegan = calls(&Layer::onTouchBegan, BEGAN);
  listener->onTouchMoved = calls(&Layer::onTouchMoved, MOVED);
  listener->onTouchEnded = calls(&Layer::onTouchEnded, ENDED);
  listener->onTouchCancelled = calls(&Layer::onTouchCancelled, CANCELLED);
  listener->letGo = letGo;
  touch.begin(layer, listener, touches.priority);
}

void LayerInput::setKeyboardEnabled(bool enabled) {
  settings.keyboard = enabled;
  if (keyboard.isListening() == enabled) return;
  if (!enabled) return keyboard.end();
  auto* listener = EventListenerKeyboard::create();
  listener->onKeyPressed = calls(&Layer::onKeyPressed, BEGAN);
  listener->onKeyReleased = calls(&Layer::onKeyReleased, ENDED);
  keyboard.begin(layer, listener);
}

bool LayerInput::isKeyboardPaused() const { return keyboard.listener && keyboard.listener->isPaused(); }

void LayerInput::setAccelerometerEnabled(bool enabled) {
  settings.accelerometer = enabled;
  Device::setAccelerometerEnabled(enabled);
  if (accelerometer.isListening() == enabled) return;
  if (!enabled) return accelerometer.end();
  accelerometer.begin(layer, EventListenerAcceleration::create(calls(&Layer::onAcceleration, MOVED)));
}

}  // namespace engine
