/*
 * A knob that is turned by differences: each move adds the angle swept since the previous
 * location, so the value does not jump to where the finger lands. All changes of the value end in
 * setValue, which limits it, redraws arc and thumb and then tells the listeners.
 */
#include "engine/extensions/ControlPotentiometer.h"

#include <algorithm>
#include <cmath>

#include "engine/extensions/ControlHelper.h"
#include "engine/foundation/base/make.h"
#include "engine/foundation/math/angles.h"

namespace engine::extension {

using namespace ControlHelper;

ControlPotentiometer* ControlPotentiometer::create(const std::string& trackFile, const std::string& progressFile,
                                                   const std::string& thumbFile) {
  const auto sprites = spritesFromFiles({trackFile, progressFile, thumbFile});
  if (sprites.empty()) return nullptr;
  return make<ControlPotentiometer, &ControlPotentiometer::initWithTrackSprite_ProgressTimer_ThumbSprite>(
      sprites[0], ProgressTimer::create(sprites[1]), sprites[2]);
}

bool ControlPotentiometer::initWithTrackSprite_ProgressTimer_ThumbSprite(Sprite* track, ProgressTimer* progress,
                                                                         Sprite* thumb) {
  if (!allGiven("ControlPotentiometer", {track, progress, thumb}) || !Control::init()) return false;
  progressTimer = progress;
  thumbSprite = thumb;
  // Arc and thumb share one position, the centre from which touches and angles are measured.
  thumb->setPosition(progress->getPosition());
  addChild(thumb, 2);
  addChild(progress, 1);
  addChild(track, 0);
  setContentSize(track->getContentSize());
  setAnchorPoint({});  // its parts lie around that point, so it grows and turns in place
  // Must follow the storing of both parts, since setValue draws on them without a check.
  setValue(0);
  return true;
}

// ---- Value ----

void ControlPotentiometer::setValue(float number) {
  value = std::min(maximumValue, std::max(minimumValue, number));
  // In a range from 10 to 30, the value 15 is a fraction of 0.25: an arc of 25 percent and a thumb
  // turned by 90 degrees.
  const float turned = fractionOf(value - minimumValue, maximumValue - minimumValue);
  progressTimer->setPercentage(turned * 100);
  thumbSprite->setRotation(turned * 360);
  sendActionsForControlEvents(ControlEventBits::VALUE_CHANGED);
}

void ControlPotentiometer::setMinimumValue(float number) {
  minimumValue = number;
  // Keeps the range from being empty or reversed. With the initial range, a minimum of 5 moves the
  // maximum to 6, and the value becomes 6.
  if (number >= maximumValue) maximumValue = number + 1;
  setValue(maximumValue);
}

void ControlPotentiometer::setMaximumValue(float number) {
  maximumValue = number;
  // The mirror case: with the initial range, a maximum of -3 moves the minimum to -4, and the
  // value follows to -4.
  if (number <= minimumValue) minimumValue = number - 1;
  setValue(minimumValue);
}

void ControlPotentiometer::setEnabled(bool flag) {
  Control::setEnabled(flag);
  if (thumbSprite) thumbSprite->setOpacity(handleOpacity());
}

// ---- Turning ----

bool ControlPotentiometer::isTouchInside(Touch* touch) const {
  // The shorter side sets the radius, so the corners of the track's box take no touch.
  const float radius = std::min(getContentSize().width, getContentSize().height) / 2;
  return distanceBetweenPointAndPoint(progressTimer->getPosition(), getTouchLocation(touch)) < radius;
}

void ControlPotentiometer::potentiometerBegan(const Vec2& location) {
  previousLocation = location;
  setSelected(true);
  thumbSprite->setColor(PRESSED);
}

void ControlPotentiometer::potentiometerMoved(const Vec2& location) {
  // The exchange stores the new location while handing back the old one, so the next move starts
  // from here.
  const Vec2 centre = progressTimer->getPosition(), before = std::exchange(previousLocation, location);
  const float angle =
      angleInDegreesBetweenLineFromPoint_toPoint_toLineFromPoint_toPoint(centre, location, centre, before);
  // The raw angle leaps by a full turn where the finger passes straight below the centre. From 179
  // to -179 degrees it is -358, which the remainder makes 2.
  const float shorterWay = std::remainder(angle, 360.0f);
  // A quarter turn adds a quarter of the range. setValue stops at the ends, so turning on past the
  // maximum does not wrap to the minimum.
  setValue(value + shorterWay / 360 * (maximumValue - minimumValue));
}

void ControlPotentiometer::potentiometerEnded(const Vec2&) {
  thumbSprite->setColor(Color3B::WHITE);
  setSelected(false);
}

float ControlPotentiometer::angleInDegreesBetweenLineFromPoint_toPoint_toLineFromPoint_toPoint(const Vec2& beginA,
                                                                                               const Vec2& endA,
                                                                                               const Vec2& beginB,
                                                                                               const Vec2& endB) {
  const Vec2 a = endA - beginA, b = endB - beginB;
  // With x as the first argument, atan2 measures clockwise from straight up. A first line to the
  // right and a second one upwards give 90 - 0 = 90.
  return (std::atan2(a.x, a.y) - std::atan2(b.x, b.y)) * degreesPerRadian;
}

}  // namespace engine::extension
