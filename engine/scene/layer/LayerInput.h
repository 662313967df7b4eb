// Listens for a layer: the settings of its touches, keys and accelerometer, with the listeners that bring them. A layer
// has one for its class, whose listeners call the on… functions. Once a script changes a setting, it gets another one,
// whose listeners tell only the script: so no script switches off what the class needs.
#pragma once
#include "engine/foundation/base/RefPtr.h"

namespace engine {

class Event;
class EventDispatcher;
class EventListener;
class Layer;

class LayerInput {
 public:
  struct Touches {
    bool enabled = false;
    int mode = 0;      // 0: all fingers in one call; else each on its own
    int priority = 0;  // 0: by the layer's place in the scene
    bool swallows = false;
    bool operator==(const Touches&) const = default;
  };
  struct Settings {
    Touches touches;
    bool keyboard = false, accelerometer = false;
    bool operator==(const Settings&) const = default;
  };
  enum Phase { BEGAN, MOVED, ENDED, CANCELLED };  // of a touch, as scripts are told; a key begins and ends, too

  LayerInput(Layer* layer, bool ofScript) : layer(layer), ofScript(ofScript), settings{{.swallows = !ofScript}} {}
  LayerInput(const LayerInput&) = delete;

  const Settings& getSettings() const { return settings; }
  void setTouches(const Touches& touches);  // a change begins a new listener, which knows of no finger yet
  template <class T>
  void setTouch(T Touches::*setting, const T& value) {
    Touches touches = settings.touches;
    touches.*setting = value;
    setTouches(touches);
  }
  void setKeyboardEnabled(bool enabled);
  bool isKeyboardPaused() const;               // with the layer, or since it has left the scene
  void setAccelerometerEnabled(bool enabled);  // the device's, too

 private:
  // Of one listener. It ends with the layer: a dispatcher would keep those with a fixed priority.
  struct Registration {
    Registration();
    ~Registration();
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
  Settings settings;
  Registration touch, keyboard, accelerometer;
};

}  // namespace engine
