// A node as large as the window that can receive touches, keys and the accelerometer: switch them on with
// setTouchEnabled and the like and override the on… functions. What isn't overridden goes to the layer's script.
#pragma once
#include <memory>
#include <optional>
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
  virtual bool isTouchEnabled() const { return input.getSettings().touches.enabled; }
  virtual void setTouchEnabled(bool enabled) { input.setTouch(&LayerInput::Touches::enabled, enabled); }
  virtual TouchMode getTouchMode() const { return TouchMode(input.getSettings().touches.mode); }
  virtual void setTouchMode(TouchMode mode) { input.setTouch(&LayerInput::Touches::mode, int(mode)); }
  // One by one only: a touch that the layer claims reaches nobody behind it.
  virtual bool isSwallowsTouches() const { return input.getSettings().touches.swallows; }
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
  virtual bool isKeyboardEnabled() const { return input.getSettings().keyboard; }
  virtual void setKeyboardEnabled(bool enabled) { input.setKeyboardEnabled(enabled); }
  virtual void onKeyPressed(EventKeyboard::KeyCode, Event*) {}
  virtual void onKeyReleased(EventKeyboard::KeyCode keyCode, Event* event);

  // ---- Accelerometer ----
  virtual bool isAccelerometerEnabled() const { return input.getSettings().accelerometer; }
  virtual void setAccelerometerEnabled(bool enabled) { input.setAccelerometerEnabled(enabled); }
  virtual void setAccelerometerInterval(double seconds);  // while it is enabled and the layer runs
  virtual void onAcceleration(Acceleration* acceleration, Event* event);

  // ---- For scripts ----
  // What its script hears of; none until the layer was set up for input.
  std::optional<LayerInput::Settings> getScriptSettings() const;
  // For changing that. From then on the script has listeners of its own, and the on… functions tell it nothing.
  LayerInput& getScriptInput();

 private:
  friend class LayerInput;
  // These call the script's function, and return its answer.
  int tellScript(LayerInput::Phase phase, Touch* touch, Event* event);
  int tellScript(LayerInput::Phase phase, const std::vector<Touch*>& touches, Event* event);
  int tellScript(LayerInput::Phase phase, EventKeyboard::KeyCode keyCode, Event* event);
  int tellScript(LayerInput::Phase phase, Acceleration* acceleration, Event* event);
  template <class Heard>
  int passOn(LayerInput::Phase phase, const Heard& heard, Event* event);

  LayerInput input{this, false};
  std::unique_ptr<LayerInput> scriptInput;  // null until its script asks
};

}  // namespace engine
