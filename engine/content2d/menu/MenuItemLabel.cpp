/*
 * Keeps one child node as the label, makes the item as large as it, and shows states through scale
 * and colour. Selecting and unselecting run a tagged zoom away from restingScale and back to it,
 * while activating jumps straight back before the callback runs.
 */
#include "engine/content2d/menu/MenuItemLabel.h"

#include "engine/actions/TransformActions.h"
#include "engine/foundation/base/make.h"
#include "engine/label/LabelProtocol.h"

namespace engine {

namespace {

constexpr int zoomTag = int(0xC0C05002);
constexpr float zoomSeconds = 0.1f, zoomFactor = 1.2f;

}  // namespace

MenuItemLabel* MenuItemLabel::create(Node* label, const Callback& callback) {
  return make<MenuItemLabel, &MenuItemLabel::initWithLabel>(label, callback);
}

bool MenuItemLabel::initWithLabel(Node* value, const Callback& callback) {
  initWithCallback(callback);
  setLabel(value);
  setCascadeColorEnabled(true);
  setCascadeOpacityEnabled(true);
  return true;
}

// ---- The label ----

void MenuItemLabel::setLabel(Node* value) {
  if (value == label) return;
  // old keeps the former label alive until removeChild is done with it, as the member already
  // holds the new one.
  RefPtr<Node> old = std::exchange(label, value);
  if (value) {
    value->setAnchorPoint({0, 0});
    addChild(value);
    fitLabel();
  }
  if (old) removeChild(old);
}

void MenuItemLabel::fitLabel() { setContentSize(label->getContentSize()); }

void MenuItemLabel::setString(const std::string& text) {
  auto* shown = dynamic_cast<LabelProtocol*>(label.get());
  if (!shown) return;
  shown->setString(text);
  fitLabel();
}

// ---- States ----

void MenuItemLabel::zoomTo(float scale) {
  auto* zoom = ScaleTo::create(zoomSeconds, scale);
  zoom->setTag(zoomTag);
  runAction(zoom);
}

void MenuItemLabel::selected() {
  if (!enabled) return;
  MenuItem::selected();
  // Halfway through a zoom the scale is not the one to return to.
  if (getActionByTag(zoomTag))
    stopActionByTag(zoomTag);
  else
    restingScale = getScale();
  // A resting scale of 1 grows to 1.2, and one of 2 to 2.4.
  zoomTo(restingScale * zoomFactor);
}

void MenuItemLabel::unselected() {
  if (!enabled && !isSelectedNow) return;  // one that was disabled under the finger shrinks too
  MenuItem::unselected();
  stopActionByTag(zoomTag);
  zoomTo(restingScale);
}

void MenuItemLabel::activate() {
  if (!enabled) return;
  stopAllActions();
  // The zoom stopped above may have ended anywhere on its way, so the scale is put back by hand.
  setScale(restingScale);
  MenuItem::activate();
}

void MenuItemLabel::setEnabled(bool value) {
  if (value != enabled) {
    // Saved only when the item goes from enabled to disabled. Saving again on a repeated call
    // would store the disabled colour as the one to restore.
    if (!value) colorBackup = getColor();
    setColor(value ? colorBackup : disabledColor);
  }
  MenuItem::setEnabled(value);
}

}  // namespace engine
