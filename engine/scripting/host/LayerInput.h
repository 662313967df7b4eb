// What scripts asked of a layer's touches, keys and accelerometer (layer:setTouchEnabled and its siblings), with the
// listeners that bring them to the layer's script functions. It takes over what a plain layer listened to before, as
// one from a document does; the listeners of a class with handlers of its own stay that class's, and tell the
// script only until it switches that input on or off itself.
#pragma once
#include <unordered_map>

#include "engine/events/EventDispatcher.h"
#include "engine/foundation/base/RefPtr.h"
#include "engine/foundation/base/Singleton.h"

namespace engine {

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

  explicit LayerInput(Layer* layer);
  LayerInput(const LayerInput&) = delete;

  const Touches& getTouches() const { return touches; }
  void setTouches(const Touches& settings);  // while they are enabled, a change begins a new listener
  void setTouchEnabled(bool enabled);        // begins one in any case
  void stopTouches();                        // until a setting changes; they count as enabled all the same

  bool isKeyboardEnabled() const { return keyboardEnabled; }
  void setKeyboardEnabled(bool enabled);
  void stopKeyboard() { keyboard.end(); }

  bool isAccelerometerEnabled() const { return accelerometerEnabled; }
  void setAccelerometerEnabled(bool enabled);  // the device's, too
  void stopAccelerometer() { accelerometer.end(); }

 private:
  struct Place {  // of one listener; a dispatcher would keep those with a fixed priority after the layer has ended
    RefPtr<EventListener> listener;
    RefPtr<EventDispatcher> dispatcher;
    void begin(Layer* layer, EventListener* listener, int priority = 0);
    void end();
    ~Place() { end(); }
  };
  void listenToTouches();

  Layer* layer;  // which this leaves with
  Touches touches;
  bool keyboardEnabled = false, accelerometerEnabled = false;
  Place touch, keyboard, accelerometer;
};

class LayerInputs : public Singleton<LayerInputs> {
 public:
  LayerInput* find(Layer* layer);  // null when no script asked for anything there, and there is nothing to take over
  LayerInput& findOrCreate(Layer* layer);
  void remove(const Ref* layer) { inputs.erase(layer); }  // as it ends

 private:
  std::unordered_map<const Ref*, LayerInput> inputs;
};

}  // namespace engine
