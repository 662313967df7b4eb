#include "engine/content2d/menu/MenuItemToggle.h"

#include "engine/foundation/base/make.h"

namespace engine {

namespace {

constexpr int shownTag = int(0xC0C05001);

}  // namespace

// ---- Creation ----

MenuItemToggle* MenuItemToggle::create() { return make<MenuItemToggle, &MenuItemToggle::initWithItem>(nullptr); }

bool MenuItemToggle::initWithItem(MenuItem* item) {
  initWithCallback(nullptr);
  addSubItem(item);
  selectedIndex = NOTHING;
  setSelectedIndex(0);
  setCascadeColorEnabled(true);
  setCascadeOpacityEnabled(true);
  return true;
}

MenuItemToggle::~MenuItemToggle() {
  for (MenuItem* item : subItems) item->cleanup();  // those that are not shown have no parent that would
}

// ---- Items ----

void MenuItemToggle::addSubItem(MenuItem* item) {
  if (item && item != this) subItems.pushBack(item);
}

void MenuItemToggle::setSelectedIndex(unsigned index) {
  if (index == selectedIndex || index >= std::size_t(subItems.size())) return;
  selectedIndex = index;
  removeChildByTag(shownTag, false);  // its actions go on when it comes back
  MenuItem* item = subItems[index];
  addChild(item, 0, shownTag);
  setContentSize(item->getContentSize());
  item->setPosition(contentSize.width / 2, contentSize.height / 2);
}

MenuItem* MenuItemToggle::getSelectedItem() const {
  return selectedIndex < std::size_t(subItems.size()) ? subItems[selectedIndex] : nullptr;
}

// ---- States ----

void MenuItemToggle::activate() {
  if (enabled && !subItems.empty()) setSelectedIndex((selectedIndex + 1) % unsigned(subItems.size()));
  MenuItem::activate();
}

void MenuItemToggle::selected() {
  MenuItem::selected();
  if (MenuItem* item = getSelectedItem()) item->selected();
}

void MenuItemToggle::unselected() {
  MenuItem::unselected();
  if (MenuItem* item = getSelectedItem()) item->unselected();
}

void MenuItemToggle::setEnabled(bool value) {
  if (value == enabled) return;
  MenuItem::setEnabled(value);
  for (MenuItem* item : subItems) item->setEnabled(value);
}

}  // namespace engine
