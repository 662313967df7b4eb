// A scroll view whose widgets stand in one line, in the order of a list: push items, and it places them and sizes its
// area at the next visit. A touch on any widget in an item selects that item.
// Every item is a widget that exists. For thousands of rows extension::TableView makes only those in sight.
#pragma once
#include "engine/ui/scroll/ScrollView.h"

namespace engine::ui {

class ListView : public ScrollView {
 public:
  enum class Gravity { LEFT, RIGHT, CENTER_HORIZONTAL, TOP, BOTTOM, CENTER_VERTICAL };  // of the narrower items
  enum class EventType { SELECTION_START, SELECTION_END };  // a touch that becomes a drag has no SELECTION_END
  using EventCallback = std::function<void(Ref* sender, EventType)>;

  static ListView* create();
  static Ref* createInstance() { return create(); }
  bool init() override;
  std::string getDescription() const override { return "ListView"; }
  using ScrollView::addEventListener;
  void addEventListener(const EventCallback& callback) { selectionCallback = callback; }

  // ---- Items. An index out of range does nothing ----
  void setItemModel(Widget* model);  // default items are its clones
  void pushBackDefaultItem() { insertDefaultItem(items.size()); }
  void insertDefaultItem(std::ptrdiff_t index);  // indices count from 0
  void pushBackCustomItem(Widget* item) { insertCustomItem(item, items.size()); }
  void insertCustomItem(Widget* item, std::ptrdiff_t index);
  void removeItem(std::ptrdiff_t index) { removeChild(getItem(index)); }
  void removeLastItem() { removeItem(items.size() - 1); }
  void removeAllItems() { removeAllChildren(); }  // the area keeps its size until the next refresh
  Widget* getItem(std::ptrdiff_t index) const { return index >= 0 && index < items.size() ? items[index] : nullptr; }
  const Vector<Widget*>& getItems() const { return items; }
  std::ptrdiff_t getIndex(Widget* item) const { return items.getIndex(item); }  // -1 if it is none
  std::ptrdiff_t getCurSelectedIndex() const { return curSelectedIndex; }

  // ---- Placing ----
  void setDirection(Direction direction) override;  // vertical or horizontal
  void setGravity(Gravity gravity);
  void setItemsMargin(float margin);
  float getItemsMargin() const { return itemsMargin; }
  void requestRefreshView();  // after an item has changed its size
  void refreshView();         // now: before a jump or scroll to items that are new
  void doLayout() override;

  // ---- Children: every widget among them is an item ----
  using ScrollView::addChild;
  void addChild(Node* child, int localZOrder, int tag) override;
  void addChild(Node* child, int localZOrder, const std::string& name) override;
  void removeAllChildrenWithCleanup(bool cleanup) override;
  void interceptTouchFromChild(TouchEventType type, Widget* sender, Touch* touch) override;

 protected:
  void onContentSizeChanged() override;
  const std::type_info& restingType() const override { return typeid(ListView); }
  Widget* createCloneInstance() override { return create(); }
  void copyOwnProperties(Widget* model) override;
  void cloneChildrenFrom(Widget* model) override;

 private:
  template <class TagOrName>
  void insertChild(Node* child, std::ptrdiff_t index, int localZOrder, const TagOrName& tagOrName);
  void applyItemLayoutParameter(Widget* item);
  Size arrangeItems();  // and tells how large the area must be

  RefPtr<Widget> itemModel;
  Vector<Widget*> items;
  Gravity gravity = Gravity::CENTER_VERTICAL;
  float itemsMargin = 0;
  std::ptrdiff_t curSelectedIndex = 0;
  bool refreshViewDirty = true;
  EventCallback selectionCallback;
};

}  // namespace engine::ui
