// A minus and a plus button side by side that step a number down and up. The step comes when the finger is lifted; a
// button that is held repeats it, slowly at first. Every setValue sends VALUE_CHANGED, also one that changes nothing.
#pragma once
#include "engine/extensions/Control.h"
#include "engine/label/Label.h"
#include "engine/scene/sprite/Sprite.h"

namespace engine::extension {

class ControlStepper : public Control {
 public:
  // Needs both sprites, and writes "-" and "+" on them.
  static ControlStepper* create(Sprite* minus, Sprite* plus);
  virtual bool initWithMinusSpriteAndPlusSprite(Sprite* minus, Sprite* plus);

  // ---- Value: from 0 to 100 in steps of 1 at first ----
  virtual void setValue(double number) { setValueWithSendingEvent(number, true); }
  virtual double getValue() const { return value; }
  virtual void setValueWithSendingEvent(double number, bool send);
  virtual void setMinimumValue(double number);
  virtual void setMaximumValue(double number);
  virtual void setStepValue(double step) { stepValue = step; }
  virtual void setWraps(bool flag);                   // beyond one end lies the other
  virtual bool isContinuous() const { return true; }  // repeated steps send the event too

  // ---- Parts. A setter stores the node without adding it, and refuses null ----
  virtual void setMinusSprite(Sprite* sprite) { replace(minusSprite, sprite); }
  virtual Sprite* getMinusSprite() const { return minusSprite; }
  virtual void setPlusSprite(Sprite* sprite) { replace(plusSprite, sprite); }
  virtual Sprite* getPlusSprite() const { return plusSprite; }
  virtual void setMinusLabel(Label* label) { replace(minusLabel, label); }
  virtual Label* getMinusLabel() const { return minusLabel; }
  virtual void setPlusLabel(Label* label) { replace(plusLabel, label); }
  virtual Label* getPlusLabel() const { return plusLabel; }

  // ---- Holding a button ----
  void startAutorepeat();
  void stopAutorepeat();
  void update(float delta) override;                          // one tick of the repetition
  void updateLayoutUsingTouchLocation(const Vec2& location);  // presses the button there, unless its end is reached

  using Node::visit;
  void visit(Renderer* renderer, const Mat4& parentTransform, unsigned parentFlags) override;

 protected:
  bool claims(Touch* touch) const override { return isTouchInside(touch); }
  void beginTracking(Touch* touch) override;
  void continueTracking(Touch* touch) override;
  void endTracking(Touch* touch) override;
  void letGo() override;
  void updateColor() override;

 private:
  enum class Part { MINUS, PLUS, NONE };
  Part partAt(const Vec2& location) const;
  void press(Part part);
  double valueAfter(Part part) const { return part == Part::MINUS ? value - stepValue : value + stepValue; }

  double value = 0;
  double minimumValue = 0, maximumValue = 100;
  double stepValue = 1;
  bool wraps = false;
  bool touchInside = false;
  Part touchedPart = Part::NONE;
  int autorepeatCount = 0;  // of the ticks, from 0
  RefPtr<Sprite> minusSprite, plusSprite;
  RefPtr<Label> minusLabel, plusLabel;
};

}  // namespace engine::extension
