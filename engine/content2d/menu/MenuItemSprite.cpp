/*
 * Keeps up to three child nodes, one for each state, and switches their visibility rather than
 * adding and removing them. The image setters meet in setImage, which attaches the new node, drops
 * the old one once no slot uses it, and refreshes what is shown. One node may be both the selected
 * and the disabled image, but the normal one fills no other slot.
 */
#include "engine/content2d/menu/MenuItemSprite.h"

#include "engine/foundation/base/make.h"

namespace engine {

namespace {

enum ImageTag { NORMAL = 1, SELECTED, DISABLED };

void show(Node* image, bool visible) {
  if (image) image->setVisible(visible);
}

}  // namespace

MenuItemSprite* MenuItemSprite::create(Node* normal, Node* selected, Node* disabled, const Callback& callback) {
  return make<MenuItemSprite, &MenuItemSprite::initWithNormalSprite>(normal, selected, disabled, callback);
}

bool MenuItemSprite::initWithNormalSprite(Node* normal, Node* selected, Node* disabled, const Callback& callback) {
  initWithCallback(callback);
  // First, so that setImage can ignore a selected or disabled image that is the same node.
  setNormalImage(normal);
  setSelectedImage(selected);
  setDisabledImage(disabled);
  setCascadeColorEnabled(true);
  setCascadeOpacityEnabled(true);
  return true;
}

// ---- Images ----

void MenuItemSprite::setNormalImage(Node* image) {
  if (!image || image == normalImage) return;
  // An image has one place: the normal one counts, since it stands in for the others.
  if (image == selectedImage) selectedImage = nullptr;
  // A node left in a second slot would be shown as the normal image and then hidden again by
  // updateImagesVisibility.
  if (image == disabledImage) disabledImage = nullptr;
  setImage(normalImage, image, NORMAL);
  setContentSize(image->getContentSize());
}

void MenuItemSprite::setSelectedImage(Node* image) { setImage(selectedImage, image, SELECTED); }
void MenuItemSprite::setDisabledImage(Node* image) { setImage(disabledImage, image, DISABLED); }

void MenuItemSprite::setImage(RefPtr<Node>& slot, Node* image, int tag) {
  if (image == slot || (image && image == normalImage)) return;
  // A node that already serves in another slot is a child and must not be added twice.
  if (image && image->getParent() != this) addChild(image, 0);
  if (image && image->getParent() != this) return;  // it holds this item, or is it
  RefPtr<Node> old = std::exchange(slot, image);
  if (image) {
    image->setTag(tag);
    image->setAnchorPoint({0, 0});
  }
  // If one node is both the selected and the disabled image, replacing the selected one leaves it
  // attached; replacing the disabled one as well removes it.
  bool unused = old != normalImage && old != selectedImage && old != disabledImage;
  if (old && unused) removeChild(old);
  updateImagesVisibility();
}

// ---- States ----

void MenuItemSprite::updateImagesVisibility() {
  bool off = !enabled && disabledImage;
  show(normalImage, !off);
  show(selectedImage, false);
  show(disabledImage, off);  // last: it may be the selected image too
}

void MenuItemSprite::selected() {
  MenuItem::selected();
  if (!normalImage) return;
  // Hidden before the selected image is shown, since both may be the same node.
  show(disabledImage, false);
  show(normalImage, !selectedImage);
  show(selectedImage, true);
}

void MenuItemSprite::unselected() {
  MenuItem::unselected();
  if (normalImage) updateImagesVisibility();  // it may have been disabled under the finger
}

void MenuItemSprite::setEnabled(bool value) {
  if (value == enabled) return;
  MenuItem::setEnabled(value);
  updateImagesVisibility();
}

}  // namespace engine
