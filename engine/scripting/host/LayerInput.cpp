#include "engine/scripting/host/LayerInput.h"

#include <utility>

#include "engine/content2d/menu/Menu.h"
#include "engine/content2d/menu/MenuItem.h"
#include "engine/events/EventDispatcher.h"
#include "engine/events/EventListenerAcceleration.h"
#include "engine/events/EventListenerKeyboard.h"
#include "engine/events/EventListenerTouchAllAtOnce.h"
#include "engine/events/EventListenerTouchOneByOne.h"
#include "engine/platform/Device.h"
#include "engine/scene/layer/LayerGradient.h"
#include "engine/scripting/host/LuaEngine.h"

namespace engine {

namespace {

enum Phase { BEGAN, MOVED, ENDED, CANCELLED };

template <class Data>
int tell(ScriptEventType type, Data data) {
  return LuaEngine::getInstance()->sendEvent({type, &data});
}

// The listeners of these classes do nothing but tell the script, which would hear twice beside those that it asks for.
bool listensForScript(const Layer& layer) {
  const std::type_info& type = typeid(layer);
  const bool plain =
      type == typeid(Layer) || type == typeid(LayerColor) || type == typeid(LayerGradient) || type == typeid(Menu);
  return plain && (layer.isTouchEnabled() || layer.isAccelerometerEnabled());
}

}  // namespace

LayerInput::LayerInput(Layer* layer) : layer(layer) {
  if (!listensForScript(*layer)) return;
  if (layer->isTouchEnabled()) {
    layer->setTouchEnabled(false);
    setTouches({true, int(layer->getTouchMode()), 0, layer->isSwallowsTouches()});
  }
  if (layer->isAccelerometerEnabled()) {
    layer->setAccelerometerEnabled(false);
    setAccelerometerEnabled(true);
  }
}

// ---- Listeners ----

void LayerInput::Place::begin(Layer* layer, EventListener* next, int priority) {
  end();
  listener = next;
  dispatcher = layer->getEventDispatcher();
  if (priority != 0)
    dispatcher->addEventListenerWithFixedPriority(listener, priority);
  else
    dispatcher->addEventListenerWithSceneGraphPriority(listener, layer);
}

void LayerInput::Place::end() {
  if (listener) dispatcher->removeEventListener(listener);
  listener = nullptr;
  dispatcher = nullptr;
}

// ---- Touches ----

void LayerInput::setTouches(const Touches& settings) {
  if (std::exchange(touches, settings) != settings && touches.enabled) listenToTouches();
}

void LayerInput::setTouchEnabled(bool enabled) {
  layer->stopTellingTouches();
  touches.enabled = enabled;
  stopTouches();
  if (enabled) listenToTouches();
}

void LayerInput::stopTouches() { touch.end(); }

void LayerInput::listenToTouches() {
  Layer* const layer = this->layer;
  if (touches.mode == 0) {
    auto to = [layer](Phase phase) {
      return [=](const std::vector<Touch*>& touches, Event* event) {
        tell(TOUCHES_EVENT, ScriptTouchesEventData{phase, layer, touches, event});
      };
    };
    auto listener = EventListenerTouchAllAtOnce::create();
    listener->onTouchesBegan = to(BEGAN);
    listener->onTouchesMoved = to(MOVED);
    listener->onTouchesEnded = to(ENDED);
    listener->onTouchesCancelled = to(CANCELLED);
    return touch.begin(layer, listener, touches.priority);
  }
  auto to = [layer](Phase phase) {
    return [=](Touch* touch, Event* event) {
      return tell(TOUCH_EVENT, ScriptTouchEventData{phase, layer, touch, event}) != 0;
    };
  };
  auto listener = EventListenerTouchOneByOne::create();
  listener->setSwallowTouches(touches.swallows);
  listener->onTouchBegan = to(BEGAN);
  listener->onTouchMoved = to(MOVED);
  listener->onTouchEnded = to(ENDED);
  listener->onTouchCancelled = to(CANCELLED);
  touch.begin(layer, listener, touches.priority);
}

// ---- Keys and accelerometer ----

void LayerInput::setKeyboardEnabled(bool enabled) {
  keyboardEnabled = enabled;
  if (!enabled) return keyboard.end();
  auto listener = EventListenerKeyboard::create();
  listener->onKeyReleased = [layer = layer](EventKeyboard::KeyCode keyCode, Event*) {
    tell(KEYPAD_EVENT, ScriptKeypadEventData{int(keyCode), layer});
  };
  keyboard.begin(layer, listener);
}

void LayerInput::setAccelerometerEnabled(bool enabled) {
  layer->stopTellingAcceleration();
  accelerometerEnabled = enabled;
  Device::setAccelerometerEnabled(enabled);
  if (!enabled) return accelerometer.end();
  accelerometer.begin(layer, EventListenerAcceleration::create([layer = layer](Acceleration* acceleration, Event*) {
                        tell(ACCELEROMETER_EVENT, ScriptObjectEventData{layer, acceleration});
                      }));
}

// ---- By layer ----

LayerInput* LayerInputs::find(Layer* layer) {
  if (listensForScript(*layer)) return &findOrCreate(layer);
  const auto found = inputs.find(layer);
  return found == inputs.end() ? nullptr : &found->second;
}

LayerInput& LayerInputs::findOrCreate(Layer* layer) { return inputs.try_emplace(layer, layer).first->second; }

}  // namespace engine
