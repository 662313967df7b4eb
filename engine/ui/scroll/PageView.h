// Shows one page at a time of a row of layouts, each as large as the view. A drag moves the row; on release it turns
// to the neighbour if the page has moved by half its width, and springs back if not. The drag's speed plays no part.
#pragma once
#include "engine/ui/scroll/DragLayout.h"

namespace engine::ui {

class PageView : public DragLayout {
 public:
  enum class EventType { PAGE_TURNED };  // the pages have come to rest, perhaps on the same one
  using EventCallback = std::function<void(Ref* sender, EventType)>;

  static PageView* create();
  static Ref* createInstance() { return create(); }
  bool init() override;
  std::string getDescription() const override { return "PageView"; }
  void addEventListener(const EventCallback& callback) { eventCallback = callback; }

  // ---- Pages. An index beyond them appends, or does nothing ----
  void addWidgetToPage(Widget* widget, std::ptrdiff_t index, bool forceCreate);  // pages count from 0
  void addPage(Layout* page) { insertPage(page, int(pages.size())); }
  void insertPage(Layout* page, int index);
  void removePage(Layout* page) { removeChild(page); }
  void removePageAtIndex(std::ptrdiff_t index) { removePage(getPage(index)); }
  void removeAllPages();
  const Vector<Layout*>& getPages() const { return pages; }
  Layout* getPage(std::ptrdiff_t index) const { return index >= 0 && index < pages.size() ? pages[index] : nullptr; }
  std::ptrdiff_t getCurPageIndex() const { return curPageIndex; }

  // ---- Turning ----
  void scrollToPage(std::ptrdiff_t index);
  void setCustomScrollThreshold(float points);  // of a drag that turns the page, in place of half the width
  float getCustomScrollThreshold() const { return customScrollThreshold; }
  void setUsingCustomScrollThreshold(bool value) { usingCustomScrollThreshold = value; }
  bool isUsingCustomScrollThreshold() const { return usingCustomScrollThreshold; }
  void update(float delta) override;

  // ---- Placing is the view's own ----
  void setLayoutType(Type) override {}
  void doLayout() override;
  Layout* focusContainer() const override { return getPage(curPageIndex); }

 protected:
  float flightSpeed() const override { return autoScrolling ? autoScrollSpeed : 0; }
  void handleMove(Touch* touch) override;
  void handleRelease(Touch* touch) override;
  float dragDistance(const Vec2& way) const override { return std::abs(way.x); }
  Vec2 alongDirection(const Vec2& way) const override { return {way.x, 0}; }
  virtual bool scrollPages(float offset);  // false when the first or the last page has stopped it
  const std::type_info& restingType() const override { return typeid(PageView); }
  Widget* createCloneInstance() override { return create(); }
  void copyOwnProperties(Widget* model) override;
  void cloneChildrenFrom(Widget* model) override;

 private:
  Vector<Layout*> pages;
  std::ptrdiff_t curPageIndex = 0;
  bool draggedRight = false;  // at the last step of a drag
  bool autoScrolling = false;
  float autoScrollDistance = 0;  // that is left, with its sign
  float autoScrollSpeed = 0;
  float customScrollThreshold = 0;
  bool usingCustomScrollThreshold = false;
  EventCallback eventCallback;
};

}  // namespace engine::ui
