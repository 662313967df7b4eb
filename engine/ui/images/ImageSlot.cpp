#include "engine/ui/images/ImageSlot.h"

#include <algorithm>

#include "engine/director/Director.h"
#include "engine/foundation/base/tellMistake.h"
#include "engine/renderer/texture/Texture2D.h"
#include "engine/renderer/texture/TextureCache.h"
#include "engine/scene/sprite/Sprite.h"
#include "engine/scene/sprite/SpriteFrame.h"
#include "engine/scene/sprite/SpriteFrameCache.h"
#include "engine/ui/Scale9Sprite.h"
#include "engine/ui/fitting.h"

namespace engine::ui {

ImageSlot::ImageSlot() = default;

ImageSlot::~ImageSlot() = default;

// ---- The renderer ----

Node* ImageSlot::createSprite() {
  renderer = Sprite::create();
  return renderer;
}

Node* ImageSlot::createScale9Sprite() {
  renderer = scale9Sprite = Scale9Sprite::create();
  scale9Sprite->setScale9Enabled(false);
  return renderer;
}

Sprite* ImageSlot::getSprite() const {
  return scale9Sprite ? scale9Sprite->getSprite() : static_cast<Sprite*>(renderer.get());
}

// ---- Loading ----

SpriteFrame* ImageSlot::findPicture(const std::string& name, TextureResType kind) {
  if (kind == TextureResType::LOCAL) {
    Texture2D* texture = Director::getInstance()->getTextureCache()->addImage(name);
    return texture ? SpriteFrame::createWithTexture(texture, {Vec2(), texture->getContentSize()}) : nullptr;
  }
  if (kind != TextureResType::PLIST) return nullptr;
  SpriteFrame* frame = SpriteFrameCache::getInstance()->getSpriteFrameByName(name);
  if (!frame) tellMistake("Widget: there is no sprite frame \"" + name + "\"");
  return frame && frame->getTexture() ? frame : nullptr;
}

bool ImageSlot::load(const std::string& newName, TextureResType newKind) {
  SpriteFrame* frame = newName.empty() ? nullptr : findPicture(newName, newKind);
  if (!frame) return false;
  if (scale9Sprite)
    scale9Sprite->initWithSpriteFrame(frame);
  else
    getSprite()->setSpriteFrame(frame);
  name = newName;
  kind = newKind;
  size = renderer->getContentSize();
  trimmedWidth = frame->getRect().size.width;
  trimLeft = (size.width - trimmedWidth) / 2 + frame->getOffset().x;
  dirty = true;
  return true;
}

bool ImageSlot::loadIfNew(const std::string& newName, TextureResType newKind) {
  return (newName != name || newKind != kind) && load(newName, newKind);
}

// ---- Stretching ----

bool ImageSlot::isStretching() const { return scale9Sprite && scale9Sprite->isScale9Enabled(); }

void ImageSlot::setStretching(bool enabled) {
  scale9Sprite->setScale9Enabled(enabled);
  scale9Sprite->setPreferredSize(size);
  setCapInsets(capInsets);
  dirty = true;
}

void ImageSlot::setCapInsets(const Rect& insets) {
  capInsets = insets;
  if (!isStretching()) return;
  scale9Sprite->setCapInsets(insets);
  dirty = true;  // a short bar is cut off by its borders
}

// ---- Fitting ----

bool ImageSlot::fit(const Size& box, bool keepSize) {
  if (!std::exchange(dirty, false)) return false;
  if (isStretching() && !keepSize) scale9Sprite->setPreferredSize(box);
  fitScale = scaleToFit(renderer, box, keepSize || isStretching());
  return true;
}

void ImageSlot::showPart(float fraction, const Size& full) {
  if (isStretching())
    return scale9Sprite->setBarSize({fraction * full.width, full.height}, renderer->getAnchorPoint().x > 0);
  Sprite* sprite = getSprite();
  if (!sprite) return;
  // Cut off, not squeezed; and never beyond what the sheet holds, where other pictures lie.
  const float width = fraction * size.width;
  SpriteFrame* part = sprite->getSpriteFrame();
  Rect held = part->getRect();
  held.size.width = std::max(0.0f, std::min(width - trimLeft, trimmedWidth));
  part->setRect(held);
  part->setOffset({trimLeft + (held.size.width - width) / 2, part->getOffset().y});
  part->setOriginalSize({width, size.height});
  sprite->setSpriteFrame(part);
}

}  // namespace engine::ui
