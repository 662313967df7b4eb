// A node as large as the window that can receive touches, keys and the accelerometer: switch them on with
// setTouchEnabled and the like and override the on… functions. What isn't overridden goes to the layer's script.
#pragma once
#include <memory>
#include <vector>

#include "engine/events/EventKeyboard.h"
#include "engine/scene/core/Node.h"
#include "engine/scene/layer/LayerInput.h"

namespace engine {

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
  virtual bool isTouchEnabled() const { return input.getTouches().enabled; }
  virtual void setTouchEnabled(bool enabled) { input.setTouch(&LayerInput::Touches::enabled, enabled); }
  virtual TouchMode getTouchMode() const { return TouchMode(input.getTouches().mode); }
  virtual void setTouchMode(TouchMode mode) { input.setTouch(&LayerInput::Touches::mode, int(mode)); }
  // One by one only: a touch that the layer claims reaches nobody behind it.
  virtual bool isSwallowsTouches() const { return input.getTouches().swallows; }
  virtual void setSwallowsTouches(bool swallows) { input.setTouch(&LayerInput::Touches::swallows, swallows); }
  virtual bool onTouchBegan(Touch* touch, Event* event);  // true claims the touch; a layer without a script does
  virtual void onTouchMoved(Touch* touch, Event* event);
  virtual void onTouchEnded(Touch* touch, Event* event);
  virtual void onTouchCancelled(Touch* touch, Event* event);
  virtual void onTouchesBegan(const std::vector<Touch*>& touches, Event* event);
  virtual void onTouchesMoved(const std::vector<Touch*>& touches, Event* event);
  virtual void onTouchesEnded(const std::vector<Touch*>& touches, Event* event);
  virtual void onTouchesCancelled(const std::vector<Touch*>& touches, Event* event);

  // ---- Keys: scripts hear of releases only ----
  virtual bool isKeyboardEnabled() const { return input.isKeyboardEnabled(); }
  virtual void setKeyboardEnabled(bool enabled) { input.setKeyboardEnabled(enabled); }
  virtual void onKeyPressed(EventKeyboard::KeyCode, Event*) {}
  virtual void onKeyReleased(EventKeyboard::KeyCode keyCode, Event* event);

  // ---- Accelerometer ----
  virtual bool isAccelerometerEnabled() const { return input.isAccelerometerEnabled(); }
  virtual void setAccelerometerEnabled(bool enabled) { input.setAccelerometerEnabled(enabled); }
  virtual void setAccelerometerInterval(double seconds);  // while it is enabled and the layer runs
  virtual void onAcceleration(Acceleration* acceleration, Event* event);

  // ---- What its script asked for itself: from then on the on… functions tell it nothing ----
  LayerInput& getScriptInput();  // begins with what the layer listens to
  bool hasScriptInput() const;   // or something that it begins with

 private:
  template <class Heard>
  int tell(LayerInput::Phase phase, const Heard& heard, Event* event);

  LayerInput input{this, false};
  std::unique_ptr<LayerInput> scriptInput;  // null until its script asks
};

}  // namespace engine
