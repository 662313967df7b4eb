#include "engine/extensions/ControlSaturationBrightnessPicker.h"

#include <algorithm>
#include <cmath>

#include "engine/foundation/base/make.h"

namespace engine::extension {

using namespace ControlHelper;

ControlSaturationBrightnessPicker* ControlSaturationBrightnessPicker::create(Node* target, const Vec2& position) {
  return make<ControlSaturationBrightnessPicker, &ControlSaturationBrightnessPicker::initWithTargetAndPos>(target,
                                                                                                           position);
}

bool ControlSaturationBrightnessPicker::initWithTargetAndPos(Node* target, const Vec2& position) {
  if (!allGiven("ControlSaturationBrightnessPicker", {target}) || !Control::init()) return false;
  auto add = [&](RefPtr<Sprite>& part, const char* frameName, const Vec2& anchor) {
    part = addSpriteFrameToTarget(frameName, target, position, anchor);
    return part != nullptr;
  };
  if (!add(background, "colourPickerBackground.png", {}) || !add(overlay, "colourPickerOverlay.png", {}) ||
      !add(shadow, "colourPickerShadow.png", {}) || !add(slider, "colourPicker.png", {0.5f, 0.5f}))
    return false;
  startPosition = position;
  boxCorner = position + Vec2(35, 35);
  boxSize = std::trunc(background->getContentSize().width / 2);
  return true;
}

void ControlSaturationBrightnessPicker::tintBackgroundForHue(const ControlHsv& hsv) {
  background->setColor(colorFromHsv({hsv.hue, 1, 1}));
}

void ControlSaturationBrightnessPicker::moveDraggerToHsv(const ControlHsv& hsv) {
  placeSlider(boxCorner + Vec2(float(1 - hsv.saturation), float(hsv.value)) * boxSize);
}

void ControlSaturationBrightnessPicker::setEnabled(bool flag) {
  Control::setEnabled(flag);
  if (slider) slider->setOpacity(handleOpacity());
}

Vec2 ControlSaturationBrightnessPicker::centre() const {
  return startPosition + centreOf(background->getBoundingBox().size);
}

float ControlSaturationBrightnessPicker::radius() const { return background->getBoundingBox().size.width / 2; }

// The dragger may leave the square, up to the circle; the reading stops at the square's edges.
void ControlSaturationBrightnessPicker::placeSlider(Vec2 point) {
  if (const float distance = (point - centre()).length(); distance > radius())
    point = centre() + (point - centre()) * fractionOf(radius(), distance);
  slider->setPosition(point);
  const Vec2 inBox = point - boxCorner;
  saturation = 1 - fractionOf(std::max(0.0f, std::min(boxSize - 1, inBox.x)), boxSize);
  brightness = fractionOf(std::max(0.0f, std::min(boxSize, inBox.y)), boxSize);
}

// ---- Touches ----

bool ControlSaturationBrightnessPicker::claims(Touch* touch) const {
  return (getTouchLocation(touch) - centre()).length() <= radius();
}

void ControlSaturationBrightnessPicker::continueTracking(Touch* touch) {
  if (!claims(touch)) return;
  placeSlider(getTouchLocation(touch));
  sendActionsForControlEvents(ControlEventBits::VALUE_CHANGED);
}

}  // namespace engine::extension
