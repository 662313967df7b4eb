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

void MenuItemToggle::setSubItems(const Vector<MenuItem*>& items) {
  const Vector<MenuItem*> given = items;  // perhaps our own list
  subItems.clear();
  for (MenuItem* item : given) addSubItem(item);
}

void MenuItemToggle::setSelectedIndex(unsigned index) {
  if (index == selectedIndex || index >= std::size_t(subItems.size())) return;
  selectedIndex = index;
  removeChildByTag(shownTag, false);                // its actions go on when it comes back
  const RefPtr<MenuItem> item = getSelectedItem();  // a handler of its exit may have chosen another one, and shown it
  if (!item || item->getParent() == this) return;
  addChild(item, 0, shownTag);
  setContentSize(item->getContentSize());
  item->setPosition(contentSize.width / 2, contentSize.height / 2);
}

MenuItem* MenuItemToggle::getSelectedItem() const {
  return selectedIndex < std::size_t(subItems.size()) ? subItems[selectedIndex] : nullptr;
}

// ---- States ----

void MenuItemToggle::tellSelectedItem(void (MenuItem::*state)()) {
  MenuItem* item = getSelectedItem();
  if (!item || std::exchange(telling, true)) return;  // two toggles can be each other's items
  (item->*state)();
  telling = false;
}

void MenuItemToggle::activate() {
  if (enabled && !subItems.empty()) setSelectedIndex((selectedIndex + 1) % unsigned(subItems.size()));
  MenuItem::activate();
}

void MenuItemToggle::selected() {
  MenuItem::selected();
  tellSelectedItem(&MenuItem::selected);
}

void MenuItemToggle::unselected() {
  MenuItem::unselected();
  tellSelectedItem(&MenuItem::unselected);
}

void MenuItemToggle::setEnabled(bool value) {
  if (value == enabled) return;
  MenuItem::setEnabled(value);
  for (MenuItem* item : subItems) item->setEnabled(value);
}

}  // namespace engine
