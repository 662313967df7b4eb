// What a layer listens to: the settings of its touches, keys and accelerometer, with the listeners that bring them. A
// layer has one for its class, whose listeners call the on… functions. Once a script asks for input itself, it gets
// another one, which tells only the script: so no script switches off what the class needs.
#pragma once
#include <vector>

#include "engine/events/EventKeyboard.h"
#include "engine/foundation/base/RefPtr.h"

namespace engine {

class EventDispatcher;
class EventListener;
class Layer;
class Touch;
struct Acceleration;

class LayerInput {
 public:
  struct Touches {
    bool enabled = false;
    int mode = 0;      // 0: all fingers in one call; else each on its own
    int priority = 0;  // 0: by the layer's place in the scene
    bool swallows = false;
    bool operator==(const Touches&) const = default;
  };
  enum Phase { BEGAN, MOVED, ENDED, CANCELLED };  // of a touch, as scripts are told; a key begins and ends, too

  LayerInput(Layer* layer, bool ofScript) : layer(layer), ofScript(ofScript), touches{.swallows = !ofScript} {}
  LayerInput(const LayerInput&) = delete;

  const Touches& getTouches() const { return touches; }
  void setTouches(const Touches& settings);  // a change begins a new listener, which knows of no finger yet
  template <class T>
  void setTouch(T Touches::*setting, const T& value) {
    Touches settings = touches;
    settings.*setting = value;
    setTouches(settings);
  }

  bool isKeyboardEnabled() const { return keyboardEnabled; }
  void setKeyboardEnabled(bool enabled);

  bool isAccelerometerEnabled() const { return accelerometerEnabled; }
  void setAccelerometerEnabled(bool enabled);  // the device's, too

  // ---- Calls the layer's script function, and returns its answer ----
  int tellScript(Phase phase, Touch* touch, Event* event) const;
  int tellScript(Phase phase, const std::vector<Touch*>& touches, Event* event) const;
  int tellScript(Phase phase, EventKeyboard::KeyCode keyCode, Event* event) const;
  int tellScript(Phase phase, Acceleration* acceleration, Event* event) const;

 private:
  struct Place {  // of one listener; a dispatcher would keep those with a fixed priority after the layer has ended
    Place();
    ~Place();
    RefPtr<EventListener> listener;
    RefPtr<EventDispatcher> dispatcher;
    bool isListening() const;  // false also after a game removed all listeners
    void begin(Layer* layer, EventListener* listener, int priority = 0);
    void end();
  };
  template <class Result, class Heard>
  auto calls(Result (Layer::*handler)(Heard, Event*), Phase phase);

  Layer* const layer;  // which this leaves with
  const bool ofScript;
  Touches touches;
  bool keyboardEnabled = false, accelerometerEnabled = false;
  Place touch, keyboard, accelerometer;
};

}  // namespace engine
