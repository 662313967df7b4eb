// A menu item that stands for several others: it shows one of them, and the next one each time it is activated.
#pragma once
#include "engine/content2d/menu/MenuItem.h"

namespace engine {

class MenuItemToggle : public MenuItem {
 public:
  static MenuItemToggle* create();
  ~MenuItemToggle() override;
  bool initWithItem(MenuItem* item);  // null for none yet

  // These two change nothing on the screen.
  void addSubItem(MenuItem* item);
  void setSubItems(const Vector<MenuItem*>& items);
  const Vector<MenuItem*>& getSubItems() const { return subItems; }

  void setSelectedIndex(unsigned index);  // an index without an item is ignored
  unsigned getSelectedIndex() const { return selectedIndex; }
  MenuItem* getSelectedItem() const;  // or null

  void activate() override;  // the callback finds the new index
  void selected() override;
  void unselected() override;
  void setEnabled(bool value) override;

 private:
  void tellSelectedItem(void (MenuItem::*state)());

  static constexpr unsigned NOTHING = 0xffffffff;

  unsigned selectedIndex = NOTHING;  // before the first item is shown
  bool telling = false;              // the selected item hears of a state
  Vector<MenuItem*> subItems;
};

}  // namespace engine
