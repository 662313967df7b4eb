// The base of buttons, sliders, steppers, switches, knobs and colour pickers: a layer that claims the touches on it and
// tells what they did as control events, first to the targets that were added, then to its script.
//   slider->addTargetForControlEvents(this, &Options::volumeChanged, ControlEventBits::VALUE_CHANGED);
// A subclass overrides claims() and the steps of the touch that it needs.
#pragma once
#include <array>

#include "engine/extensions/Invocation.h"
#include "engine/scene/layer/Layer.h"

namespace engine::extension {

enum class ControlStateKind { NORMAL = 1, HIGHLIGHTED = 2, DISABLED = 4 };

class Control : public Layer {
 public:
  static Control* create();
  bool init() override;

  // ---- State ----
  virtual void setEnabled(bool value);
  virtual bool isEnabled() const { return enabled; }
  virtual void setSelected(bool value);
  virtual bool isSelected() const { return selected; }
  virtual void setHighlighted(bool value);
  virtual bool isHighlighted() const { return highlighted; }
  virtual ControlStateKind getState() const { return state; }
  virtual void needsLayout() {}  // a subclass makes its look fit its state
  bool hasVisibleParents() const;
  void setOpacityModifyRGB(bool modify) override;
  bool isOpacityModifyRGB() const override { return opacityModifyRGB; }

  // ---- Events ----
  // Event by event. A target hears of the one event, the script of the whole set.
  virtual void sendActionsForControlEvents(ControlEventBits events);
  virtual void addTargetForControlEvents(Ref* target, ControlHandler action, ControlEventBits events);
  // Null stands for any target, and for any action.
  virtual void removeTargetForControlEvents(Ref* target, ControlHandler action, ControlEventBits events);
  void removeTargetForControlEvent(Ref* target, ControlHandler action, ControlEventBits event);
  Vector<Invocation*>& dispatchListForControlEvent(ControlEventBits event);  // Expects exactly one event

  // ---- Touches ----
  virtual Vec2 getTouchLocation(Touch* touch) const;  // in the control
  virtual bool isTouchInside(Touch* touch) const;     // however it is turned
  bool onTouchBegan(Touch* touch, Event* event) override;
  void onTouchMoved(Touch* touch, Event* event) override;
  void onTouchEnded(Touch* touch, Event* event) override;
  void onTouchCancelled(Touch* touch, Event* event) override;
  void pause() override;  // also on leaving the scene: the end of a touch would not arrive

  using Node::visit;
  void visit(Renderer* renderer, const Mat4& parentTransform, unsigned parentFlags) override;

 protected:
  static constexpr Color3B PRESSED{166, 166, 166};  // the tint of the part under the finger
  std::uint8_t handleOpacity() const { return enabled ? 255 : 128; }
  template <class Part>
  static void replace(RefPtr<Part>& field, Part* part) {  // for parts that a control can't do without
    if (part) field = part;
  }

  bool takesTouches() const;  // it is enabled and can be seen

  // ---- The steps of a touch. The control stays alive through each ----
  virtual bool claims(Touch*) const { return false; }  // asked only while it takes touches
  virtual void hold() {}                               // takes the touched look, without an event
  virtual void beginTracking(Touch*) {}
  virtual void continueTracking(Touch*) {}
  virtual void endTracking(Touch*) { letGo(); }
  virtual void cancelTracking(Touch*) { letGo(); }
  virtual void loseTracking(Touch* touch) { cancelTracking(touch); }  // it was disabled, hidden or covered meanwhile
  virtual void letGo() {}                                             // back to the untouched look, without an event

  bool enabled = false;
  bool selected = false;
  bool highlighted = false;
  ControlStateKind state = ControlStateKind::NORMAL;

 private:
  void interrupt();

  std::array<Vector<Invocation*>, CONTROL_EVENT_COUNT> dispatchTable;  // by the number of the event's bit
  bool opacityModifyRGB = false;
  // Interrupted by a pause, it may be held again; lost, it presses nothing more.
  enum class Finger { NONE, DOWN, INTERRUPTED, LOST } finger = Finger::NONE;
};

}  // namespace engine::extension
