// Touches, keys and the accelerometer for an object that is no node: derive from it, turn on what you need and override
// the on… functions. It listens with fixed priorities, so also while no scene shows it. When one ends, the device's
// accelerometer stops, whoever started it.
#pragma once
#include <vector>

#include "engine/events/EventKeyboard.h"
#include "engine/foundation/base/RefPtr.h"

namespace engine {
struct Acceleration;
class EventListener;
class Touch;
}  // namespace engine

namespace studio {

class InputDelegate {
 public:
  enum class TouchMode { ALL_AT_ONCE, ONE_BY_ONE };

  InputDelegate(const InputDelegate&) = delete;
  InputDelegate& operator=(const InputDelegate&) = delete;

  // ---- Touches ----
  virtual bool isTouchEnabled() const { return touchListener; }
  virtual void setTouchEnabled(bool enabled);
  virtual TouchMode getTouchMode() const { return touchMode; }
  virtual void setTouchMode(TouchMode mode);
  virtual int getTouchPriority() const { return touchPriority; }
  virtual void setTouchPriority(int priority);                                // not 0
  virtual bool onTouchBegan(engine::Touch*, engine::Event*) { return true; }  // true claims and swallows the touch
  virtual void onTouchMoved(engine::Touch*, engine::Event*) {}
  virtual void onTouchEnded(engine::Touch*, engine::Event*) {}
  virtual void onTouchCancelled(engine::Touch*, engine::Event*) {}
  virtual void onTouchesBegan(const std::vector<engine::Touch*>&, engine::Event*) {}
  virtual void onTouchesMoved(const std::vector<engine::Touch*>&, engine::Event*) {}
  virtual void onTouchesEnded(const std::vector<engine::Touch*>&, engine::Event*) {}
  virtual void onTouchesCancelled(const std::vector<engine::Touch*>&, engine::Event*) {}

  // ---- Keys ----
  virtual bool isKeypadEnabled() const { return keyboardListener; }
  virtual void setKeypadEnabled(bool enabled);
  virtual void onKeyPressed(engine::EventKeyboard::KeyCode, engine::Event*) {}
  virtual void onKeyReleased(engine::EventKeyboard::KeyCode, engine::Event*) {}

  // ---- Accelerometer ----
  virtual bool isAccelerometerEnabled() const { return accelerometerListener; }
  virtual void setAccelerometerEnabled(bool enabled);
  virtual void onAcceleration(engine::Acceleration*, engine::Event*) {}

 protected:
  InputDelegate();
  virtual ~InputDelegate();

 private:
  engine::EventListener* createTouchListener();
  void renewTouchListener();

  // Null while that input is off.
  engine::RefPtr<engine::EventListener> touchListener;
  engine::RefPtr<engine::EventListener> keyboardListener;
  engine::RefPtr<engine::EventListener> accelerometerListener;
  TouchMode touchMode = TouchMode::ALL_AT_ONCE;
  int touchPriority = -1;
};

}  // namespace studio
