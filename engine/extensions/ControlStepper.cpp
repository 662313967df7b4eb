#include "engine/extensions/ControlStepper.h"

#include <cmath>

#include "engine/extensions/ControlHelper.h"
#include "engine/foundation/base/make.h"
#include "engine/foundation/time/Selector.h"

namespace engine::extension {

using namespace ControlHelper;

namespace {

constexpr Color3B usable{55, 55, 55}, atItsEnd{147, 147, 147};  // of the signs
constexpr float tickSeconds = 0.15f;
constexpr int slowTicks = 12, ticksOfASlowStep = 3;

Label* addSign(const char* sign, const Color3B& color, Sprite* button) {
  Label* label = Label::createWithSystemFont(sign, "CourierNewPSMT", 40);
  label->setColor(color);
  label->setAnchorPoint({0.5f, 0.5f});
  label->setPosition(centreOf(button->getContentSize()));
  button->addChild(label);
  return label;
}

}  // namespace

ControlStepper* ControlStepper::create(Sprite* minus, Sprite* plus) {
  return make<ControlStepper, &ControlStepper::initWithMinusSpriteAndPlusSprite>(minus, plus);
}

bool ControlStepper::initWithMinusSpriteAndPlusSprite(Sprite* minus, Sprite* plus) {
  if (!allGiven("ControlStepper", {minus, plus}) || !Control::init()) return false;
  ignoreAnchorPointForPosition(false);
  minusSprite = minus;
  plusSprite = plus;
  const Size left = minus->getContentSize(), right = plus->getContentSize();
  minus->setPosition(centreOf(left));
  plus->setPosition(left.width + right.width / 2, left.height / 2);
  addChild(minus);
  addChild(plus);
  minusLabel = addSign("-", atItsEnd, minus);
  plusLabel = addSign("+", usable, plus);
  setContentSize({left.width + right.width, rectUnion(minus->getBoundingBox(), plus->getBoundingBox()).size.height});
  return true;
}

// ---- Value ----

void ControlStepper::setValueWithSendingEvent(double number, bool send) {
  if (number < minimumValue || std::isnan(number))  // no step would lead back from no number
    value = wraps ? maximumValue : minimumValue;
  else if (number > maximumValue)
    value = wraps ? minimumValue : maximumValue;
  else
    value = number;
  minusLabel->setColor(!wraps && value == minimumValue ? atItsEnd : usable);
  plusLabel->setColor(!wraps && value == maximumValue ? atItsEnd : usable);
  updateColor();
  if (send) sendActionsForControlEvents(ControlEventBits::VALUE_CHANGED);
}

void ControlStepper::setMinimumValue(double number) {
  minimumValue = number;
  setValue(value);
}

void ControlStepper::setMaximumValue(double number) {
  maximumValue = number;
  setValue(value);
}

void ControlStepper::setWraps(bool flag) {
  wraps = flag;
  setValue(value);
}

// The signs take over what the stepper passes on, and not what their buttons show: a press, or an opacity of their own.
void ControlStepper::updateColor() {
  for (Label* sign : {minusLabel.get(), plusLabel.get()}) {
    if (sign && isCascadeOpacityEnabled()) sign->updateDisplayedOpacity(displayedOpacity);
    if (sign && isCascadeColorEnabled()) sign->updateDisplayedColor(displayedColor);
  }
}

// ---- Holding a button ----

void ControlStepper::startAutorepeat() {
  autorepeatCount = -1;
  schedule(&ControlStepper::update, tickSeconds, FOREVER, tickSeconds * ticksOfASlowStep);
}

void ControlStepper::stopAutorepeat() { unschedule(&ControlStepper::update); }

void ControlStepper::update(float) {
  if (!takesTouches()) return letGo();
  ++autorepeatCount;
  if (autorepeatCount < slowTicks && autorepeatCount % ticksOfASlowStep != 0) return;
  if (touchedPart != Part::NONE) setValueWithSendingEvent(valueAfter(touchedPart), isContinuous());
}

void ControlStepper::updateLayoutUsingTouchLocation(const Vec2& location) {
  const Part part = partAt(location);
  const bool canStep = part == Part::MINUS ? value > minimumValue : value < maximumValue;
  press(canStep ? part : Part::NONE);
}

ControlStepper::Part ControlStepper::partAt(const Vec2& location) const {
  return location.x < minusSprite->getContentSize().width ? Part::MINUS : Part::PLUS;
}

void ControlStepper::press(Part part) {
  touchedPart = part;
  minusSprite->setColor(part == Part::MINUS ? PRESSED : Color3B::WHITE);
  plusSprite->setColor(part == Part::PLUS ? PRESSED : Color3B::WHITE);
}

// ---- Touches ----

void ControlStepper::beginTracking(Touch* touch) {
  touchInside = false;
  continueTracking(touch);
}

void ControlStepper::continueTracking(Touch* touch) {
  if (!isTouchInside(touch)) return letGo();
  updateLayoutUsingTouchLocation(getTouchLocation(touch));
  if (!std::exchange(touchInside, true)) startAutorepeat();
}

void ControlStepper::endTracking(Touch* touch) {
  letGo();
  if (isTouchInside(touch)) setValue(valueAfter(partAt(getTouchLocation(touch))));
}

void ControlStepper::letGo() {
  touchInside = false;
  press(Part::NONE);
  stopAutorepeat();
}

void ControlStepper::visit(Renderer* renderer, const Mat4& parentTransform, unsigned parentFlags) {
  if (visitTree(renderer, parentTransform, parentFlags)) rest(typeid(ControlStepper));
}

}  // namespace engine::extension
