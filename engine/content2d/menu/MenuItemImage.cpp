/*
 * Turns file names and sprite frames into sprites and hands them to the sprite item, which keeps
 * them and switches between them.
 */
#include "engine/content2d/menu/MenuItemImage.h"

#include "engine/foundation/base/make.h"
#include "engine/scene/sprite/Sprite.h"

namespace engine {

MenuItemImage* MenuItemImage::create() { return make<MenuItemImage>(); }

MenuItemImage* MenuItemImage::create(const std::string& normal, const std::string& selected,
                                     const std::string& disabled, const Callback& callback) {
  return make<MenuItemImage, &MenuItemImage::initWithNormalImage>(normal, selected, disabled, callback);
}

bool MenuItemImage::init() { return initWithNormalImage("", "", "", nullptr); }

bool MenuItemImage::initWithNormalImage(const std::string& normal, const std::string& selected,
                                        const std::string& disabled, const Callback& callback) {
  // An empty name becomes null without asking for a sprite, and initWithNormalSprite takes null in
  // any of the three places.
  auto picture = [](const std::string& file) { return file.empty() ? nullptr : Sprite::create(file); };
  return initWithNormalSprite(picture(normal), picture(selected), picture(disabled), callback);
}

// Should no sprite come back, the old normal picture stays, because setNormalImage ignores null.
// The selected and disabled setters would empty their slot instead.
void MenuItemImage::setNormalSpriteFrame(SpriteFrame* frame) { setNormalImage(Sprite::createWithSpriteFrame(frame)); }
void MenuItemImage::setSelectedSpriteFrame(SpriteFrame* frame) {
  setSelectedImage(Sprite::createWithSpriteFrame(frame));
}
void MenuItemImage::setDisabledSpriteFrame(SpriteFrame* frame) {
  setDisabledImage(Sprite::createWithSpriteFrame(frame));
}

}  // namespace engine
