/*
 * Ring and square edit one shared hsv. A touch on either arrives here as VALUE_CHANGED; the action
 * copies the part's numbers into hsv, makes them the node's colour and sends VALUE_CHANGED on to
 * the panel's own listeners. setColor runs the other way, from a colour to hsv and then to both
 * markers.
 */
#include "engine/extensions/ControlColourPicker.h"

#include "engine/foundation/base/make.h"
#include "engine/scene/sprite/SpriteBatchNode.h"
#include "engine/scene/sprite/SpriteFrame.h"
#include "engine/scene/sprite/SpriteFrameCache.h"

namespace engine::extension {

using namespace ControlHelper;
using enum ControlEventBits;

ControlColourPicker* ControlColourPicker::create() { return make<ControlColourPicker>(); }

bool ControlColourPicker::init() {
  if (!Control::init()) return false;
  auto* frames = SpriteFrameCache::getInstance();
  frames->addSpriteFramesWithFile("extensions/CCControlColourPickerSpriteSheet.plist");
  SpriteFrame* panel = frames->getSpriteFrameByName("menuColourPanelBackground.png");
  // The frames keep their texture, also when the texture cache no longer has it.
  auto* sheet = panel ? SpriteBatchNode::createWithTexture(panel->getTexture()) : nullptr;
  if (!sheet) return false;
  addChild(sheet);
  background = addSpriteFrameToTarget("menuColourPanelBackground.png", sheet, {}, {0.5f, 0.5f});
  if (!background) return false;

  // The background is anchored at its middle, so half its size back from its position is the lower
  // left corner. A panel of 200 by 200 at (0, 0) has its corner at (-100, -100) and the ring at
  // (-92, -92).
  const Vec2 corner = background->getPosition() - centreOf(background->getContentSize());
  huePicker = ControlHuePicker::create(sheet, corner + Vec2(8, 8));
  if (!huePicker) return false;
  square = ControlSaturationBrightnessPicker::create(sheet, corner + Vec2(28, 28));
  if (!square) return false;
  huePicker->addTargetForControlEvents(this, &ControlColourPicker::hueSliderValueChanged, VALUE_CHANGED);
  square->addTargetForControlEvents(this, &ControlColourPicker::colourSliderValueChanged, VALUE_CHANGED);
  showHue();
  square->moveDraggerToHsv(hsv);
  addChild(huePicker);
  addChild(square);
  setContentSize(background->getContentSize());
  setAnchorPoint({});  // its parts lie around that point, so it grows in place
  return true;
}

void ControlColourPicker::setColor(const Color3B& color) {
  Control::setColor(color);
  hsv = hsvFromRgb({color.r / 255.0f, color.g / 255.0f, color.b / 255.0f});
  // Greys come back with NaN as hue and black with -1; neither may reach the marker's angle.
  if (hsv.saturation == 0) hsv.hue = 0;
  showHue();
  square->moveDraggerToHsv(hsv);
}

void ControlColourPicker::setEnabled(bool flag) {
  Control::setEnabled(flag);
  if (huePicker) huePicker->setEnabled(flag);
  if (square) square->setEnabled(flag);
}

// ---- The actions of ring and square ----

void ControlColourPicker::hueSliderValueChanged(Ref* sender, ControlEventBits) {
  // A listener may release the panel during tellColour, and showHue still needs its members
  // afterwards.
  RefPtr<Node> self(this);
  hsv.hue = static_cast<ControlHuePicker*>(sender)->getHue();
  tellColour();
  showHue();
}

void ControlColourPicker::colourSliderValueChanged(Ref* sender, ControlEventBits) {
  const auto* picker = static_cast<ControlSaturationBrightnessPicker*>(sender);
  hsv.saturation = picker->getSaturation();
  hsv.value = picker->getBrightness();
  tellColour();
}

void ControlColourPicker::showHue() {
  huePicker->setHue(float(hsv.hue));
  square->tintBackgroundForHue(hsv);
}

void ControlColourPicker::tellColour() {
  // The base version is called because the override would recompute hsv from the rounded colour:
  // at saturation 0 each turn of the ring would fall back to hue 0.
  Control::setColor(colorFromHsv(hsv));
  sendActionsForControlEvents(VALUE_CHANGED);
}

}  // namespace engine::extension
