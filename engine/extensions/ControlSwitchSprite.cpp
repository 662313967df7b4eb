#include "engine/extensions/ControlSwitchSprite.h"

#include <algorithm>

#include "engine/extensions/ControlHelper.h"
#include "engine/foundation/base/make.h"
#include "engine/scene/offscreen/ClippingNode.h"

namespace engine::extension {

ControlSwitchSprite* ControlSwitchSprite::create(Sprite* mask, Sprite* on, Sprite* off, Sprite* thumb, Label* onLabel,
                                                 Label* offLabel) {
  return make<ControlSwitchSprite, &ControlSwitchSprite::initWithMaskSprite>(mask, on, off, thumb, onLabel, offLabel);
}

bool ControlSwitchSprite::initWithMaskSprite(Sprite* mask, Sprite* on, Sprite* off, Sprite* thumb, Label* onText,
                                             Label* offText) {
  if (!ControlHelper::allGiven("ControlSwitch", {mask, on, off, thumb})) return false;
  maskTexture = mask->getTexture();
  clipperStencil = Sprite::createWithTexture(maskTexture);
  if (!clipperStencil || !initWithTexture(maskTexture)) return false;
  setFlippedY(true);
  offPosition = thumb->getContentSize().width / 2 - on->getContentSize().width;
  onSprite = on;
  offSprite = off;
  thumbSprite = thumb;
  onLabel = onText;
  offLabel = offText;

  ClippingNode* clipper = ClippingNode::create(clipperStencil);
  clipper->setAlphaThreshold(0.1f);
  clipper->setCascadeOpacityEnabled(true);
  clipper->setCascadeColorEnabled(true);
  for (Node* part : std::initializer_list<Node*>{on, off, onText, offText, thumb})
    if (part) clipper->addChild(part);
  addChild(clipper);
  needsLayout();
  return true;
}

void ControlSwitchSprite::updateDisplayedOpacity(std::uint8_t parentOpacity) {
  Sprite::updateDisplayedOpacity(parentOpacity);
  for (Node* child : getChildren()) child->updateDisplayedOpacity(parentOpacity);
}

void ControlSwitchSprite::updateDisplayedColor(const Color3B& parentColor) {
  Sprite::updateDisplayedColor(parentColor);
  for (Node* child : getChildren()) child->updateDisplayedColor(parentColor);
}

void ControlSwitchSprite::setSliderXPosition(float x) {
  sliderXPosition = std::max(offPosition, std::min(onPosition, x));
  needsLayout();
}

void ControlSwitchSprite::needsLayout() {
  const Size on = onSprite->getContentSize(), off = offSprite->getContentSize(), mask = maskTexture->getContentSize();
  onSprite->setPosition(on.width / 2 + sliderXPosition, on.height / 2);
  offSprite->setPosition(on.width + off.width / 2 + sliderXPosition, off.height / 2);
  thumbSprite->setPosition(on.width + sliderXPosition, mask.height / 2);
  clipperStencil->setPosition(ControlHelper::centreOf(mask));

  auto placeLabel = [](Label* label, const Vec2& point) {
    if (!label) return;
    label->setAnchorPoint({0.5f, 0.5f});
    label->setPosition(point);
  };
  const Vec2 clearOfThumb(thumbSprite->getContentSize().width / 6, 0);
  placeLabel(onLabel, onSprite->getPosition() - clearOfThumb);
  placeLabel(offLabel, offSprite->getPosition() + clearOfThumb);
}

}  // namespace engine::extension
