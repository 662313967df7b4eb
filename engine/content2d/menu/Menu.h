// A choice of menu items: add the items, align them, and it turns touches into their callbacks. A finger may slide from
// item to item; the one under it when it leaves is activated.
//   auto menu = Menu::create(MenuItemFont::create("Play", play), MenuItemFont::create("Quit", quit));
//   menu->alignItemsVertically();
// Its origin is the middle of the window.
#pragma once
#include <concepts>
#include <initializer_list>
#include <vector>

#include "engine/foundation/base/Value.h"
#include "engine/scene/layer/Layer.h"

namespace engine {

class MenuItem;

class Menu : public Layer {
 public:
  static Menu* create(const std::convertible_to<MenuItem*> auto&... items) { return createFrom({items...}); }
  static Menu* createFrom(std::initializer_list<MenuItem*> items);  // up to the first null
  static Menu* createWithArray(const Vector<MenuItem*>& items);
  bool init() override { return initWithArray({}); }
  bool initWithArray(const Vector<MenuItem*>& items);
  std::string getDescription() const override;

  bool isEnabled() const { return enabled; }
  void setEnabled(bool value) { enabled = value; }

  // ---- Layout: one column, one row ----
  void alignItemsVertically() { alignItemsVerticallyWithPadding(5); }
  void alignItemsVerticallyWithPadding(float padding);
  void alignItemsHorizontally() { alignItemsHorizontallyWithPadding(5); }
  void alignItemsHorizontallyWithPadding(float padding);
  // ---- Several rows with so many items each, across the window; several columns ----
  // Items beyond the counts form one more.
  void alignItemsInColumnsWithArray(const ValueVector& itemsPerRow);
  void alignItemsInRowsWithArray(const ValueVector& itemsPerColumn);

  void pause() override;  // also on leaving the scene: lets go of the item under the finger
  void setOpacityModifyRGB(bool) override {}
  bool isOpacityModifyRGB() const override { return false; }
  bool onTouchBegan(Touch* touch, Event* event) override;
  void onTouchMoved(Touch* touch, Event* event) override;
  void onTouchEnded(Touch* touch, Event* event) override;
  void onTouchCancelled(Touch* touch, Event* event) override;

 private:
  MenuItem* getItemForTouch(Touch* touch) const;
  RefPtr<MenuItem> endTracking();  // the item that was selected and still is in the menu; it is unselected

  bool enabled = true;
  WeakPtr<Touch> heldTouch;       // null also when its end was missed
  RefPtr<MenuItem> selectedItem;  // under the finger
};

}  // namespace engine
