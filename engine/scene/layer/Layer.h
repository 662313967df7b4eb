// A node as large as the window that can receive touches, keys and the accelerometer: switch them on with
// setTouchEnabled and the like and override the on… functions. What isn't overridden goes to the layer's script.
#pragma once
#include <vector>

#include "engine/events/EventKeyboard.h"
#include "engine/scene/core/Node.h"

namespace engine {

class Event;
class EventListener;
struct Acceleration;

class Layer : public Node {
 public:
  enum class TouchMode { ALL_AT_ONCE, ONE_BY_ONE };

  static Layer* create();
  Layer();
  ~Layer() override;
  bool init() override;
  std::string getDescription() const override;
  using Node::visit;
  void visit(Renderer* renderer, const Mat4& parentTransform, unsigned parentFlags) override;

  // ---- Touches ----
  virtual bool isTouchEnabled() const { return touchEnabled; }
  virtual void setTouchEnabled(bool enabled);
  virtual TouchMode getTouchMode() const { return touchMode; }
  virtual void setTouchMode(TouchMode mode);
  // One by one only: a touch that the layer claims reaches nobody behind it.
  virtual bool isSwallowsTouches() const { return swallowsTouches; }
  virtual void setSwallowsTouches(bool swallows);
  virtual bool onTouchBegan(Touch* touch, Event* event);  // true claims the touch; a layer without a script does
  virtual void onTouchMoved(Touch* touch, Event* event);
  virtual void onTouchEnded(Touch* touch, Event* event);
  virtual void onTouchCancelled(Touch* touch, Event* event);
  virtual void onTouchesBegan(const std::vector<Touch*>& touches, Event* event);
  virtual void onTouchesMoved(const std::vector<Touch*>& touches, Event* event);
  virtual void onTouchesEnded(const std::vector<Touch*>& touches, Event* event);
  virtual void onTouchesCancelled(const std::vector<Touch*>& touches, Event* event);

  // ---- Keys: scripts hear of releases only ----
  virtual bool isKeyboardEnabled() const { return keyboardEnabled; }
  virtual void setKeyboardEnabled(bool enabled);
  virtual void onKeyPressed(EventKeyboard::KeyCode, Event*) {}
  virtual void onKeyReleased(EventKeyboard::KeyCode keyCode, Event* event);

  // ---- Accelerometer ----
  virtual bool isAccelerometerEnabled() const { return accelerometerEnabled; }
  virtual void setAccelerometerEnabled(bool enabled);
  virtual void setAccelerometerInterval(double seconds);  // while it is enabled and the layer runs
  virtual void onAcceleration(Acceleration* acceleration, Event* event);

  // ---- Once its script has a listener of its own, or wants none, the on… functions tell it nothing more ----
  void stopTellingTouches() { tellsTouches = false; }
  void stopTellingAcceleration() { tellsAcceleration = false; }

 private:
  void listen(RefPtr<EventListener>& place, EventListener* listener);  // in place of the one before; null: no more
  int tellTouch(int action, Touch* touch, Event* event);
  void tellTouches(int action, const std::vector<Touch*>& touches, Event* event);

  bool touchEnabled = false;
  bool accelerometerEnabled = false;
  bool keyboardEnabled = false;
  TouchMode touchMode = TouchMode::ALL_AT_ONCE;
  bool swallowsTouches = true;
  bool tellsTouches = true, tellsAcceleration = true;
  RefPtr<EventListener> touchListener, keyboardListener, accelerationListener;  // null while switched off
};

}  // namespace engine
