/*
 * Turns the angle of a finger around the ring into a hue. A touch inside the band goes through
 * setHue to setHuePercentage, which stores the fraction and moves the marker, and only then is the
 * event sent. The sprites are placed in the target's coordinates but touches are compared with the
 * same centre, so picker and target must share their origin.
 */
#include "engine/extensions/ControlHuePicker.h"

#include <cmath>

#include "engine/extensions/ControlHelper.h"
#include "engine/foundation/base/make.h"
#include "engine/foundation/math/angles.h"

namespace engine::extension {

using namespace ControlHelper;

namespace {

// The band that takes touches, where the colour picker has its ring.
constexpr Vec2 bandCentre{-10, 0};
constexpr float innerRadius = 59, outerRadius = 80;
constexpr float markerInset = 15;  // from the edge of the ring's picture

}  // namespace

ControlHuePicker* ControlHuePicker::create(Node* target, const Vec2& position) {
  return make<ControlHuePicker, &ControlHuePicker::initWithTargetAndPos>(target, position);
}

bool ControlHuePicker::initWithTargetAndPos(Node* target, const Vec2& position) {
  if (!allGiven("ControlHuePicker", {target}) || !Control::init()) return false;
  background = addSpriteFrameToTarget("huePickerBackground.png", target, position, {});
  if (!background) return false;
  // A provisional place at the left edge; the first setHue moves the marker 15 inwards.
  const Vec2 left = position + Vec2(0, background->getBoundingBox().size.height / 2);
  slider = addSpriteFrameToTarget("colourPicker.png", target, left, {0.5f, 0.5f});
  startPosition = position;
  return slider;
}

Vec2 ControlHuePicker::centre() const { return startPosition + centreOf(background->getBoundingBox().size); }

void ControlHuePicker::setHuePercentage(float fraction) {
  huePercentage = fraction;
  const float radius = background->getBoundingBox().size.width / 2 - markerInset;
  // Hue 0 lies at 180 degrees, the left. Hue 90 becomes -90 degrees, the bottom.
  const float angle = (getHue() - 180) * radiansPerDegree;
  slider->setPosition(centre() + Vec2(std::cos(angle), std::sin(angle)) * radius);
}

void ControlHuePicker::setEnabled(bool flag) {
  Control::setEnabled(flag);
  if (slider) slider->setOpacity(handleOpacity());
}

// ---- Touches ----

bool ControlHuePicker::claims(Touch* touch) const {
  const float distance = (getTouchLocation(touch) - bandCentre).length();
  return distance > innerRadius && distance < outerRadius;
}

void ControlHuePicker::continueTracking(Touch* touch) {
  // A finger that strays off the band changes nothing until it returns to it.
  if (!claims(touch)) return;
  const Vec2 way = getTouchLocation(touch) - centre();
  // atan2 gives -180 to 180, so the sum stays within 0 to 360, the inverse of the angle in
  // setHuePercentage.
  setHue(std::atan2(way.y, way.x) * degreesPerRadian + 180);
  sendActionsForControlEvents(ControlEventBits::VALUE_CHANGED);
}

}  // namespace engine::extension
