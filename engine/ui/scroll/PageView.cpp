#include "engine/ui/scroll/PageView.h"

#include <algorithm>

#include "engine/events/Touch.h"
#include "engine/foundation/base/ObjectFactory.h"
#include "engine/foundation/base/make.h"

namespace engine::ui {

namespace {

const ObjectFactory::TInfo factoryEntry("PageView", PageView::createInstance);

constexpr float turnTime = 0.2f;

}  // namespace

PageView* PageView::create() { return make<PageView>(); }

bool PageView::init() {
  setChildRemovedCallback([this](Node* child) { pages.eraseObject(dynamic_cast<Layout*>(child)); });
  return DragLayout::init();
}

// ---- Pages ----

void PageView::addWidgetToPage(Widget* widget, std::ptrdiff_t index, bool forceCreate) {
  if (!widget || index < 0) return;
  if (Layout* page = getPage(index)) return page->addChild(widget);
  if (!forceCreate) return;
  const RefPtr<PageView> self = this;
  Layout* page = Layout::create();
  page->setContentSize(contentSize);
  page->addChild(widget);
  addPage(page);
}

void PageView::insertPage(Layout* page, int index) {
  if (!page || index < 0 || pages.contains(page)) return;
  const RefPtr<Layout> self = this, kept = page;
  pages.insert(std::min<std::ptrdiff_t>(index, pages.size()), page);  // before it enters, where it may be removed
  addChild(page);
  if (page->getParent() != this) pages.eraseObject(page);
}

void PageView::removeAllPages() {
  const RefPtr<PageView> self = this;
  for (Layout* page : std::exchange(pages, {})) removePage(page);
}

// ---- Turning ----

void PageView::scrollToPage(std::ptrdiff_t index) {
  const Layout* page = getPage(index);
  if (!page) return;
  curPageIndex = index;
  autoScrollDistance = -page->getPositionX();
  autoScrollSpeed = std::abs(autoScrollDistance) / turnTime;
  autoScrolling = true;
}

void PageView::setCustomScrollThreshold(float points) {
  customScrollThreshold = points;
  usingCustomScrollThreshold = true;
}

void PageView::update(float delta) {
  if (!autoScrolling) return;
  doLayout();
  const float reach = autoScrollSpeed * delta;
  autoScrolling = std::abs(autoScrollDistance) > reach;
  const float step = autoScrolling ? std::copysign(reach, autoScrollDistance) : autoScrollDistance;
  autoScrollDistance -= step;
  scrollPages(step);
  if (!autoScrolling) emitEvent(eventCallback, EventType::PAGE_TURNED);
}

bool PageView::scrollPages(float offset) {
  if (pages.empty()) return false;
  const float room =
      draggedRight ? -pages.front()->getLeftBoundary() : contentSize.width - pages.back()->getRightBoundary();
  const bool free = draggedRight ? offset < room : offset > room;
  for (Layout* page : pages) page->setPosition(page->getPosition() + Vec2(free ? offset : room, 0));
  return free;
}

void PageView::handleMove(Touch* touch) {
  doLayout();
  const float offset = touch->getDelta().x;
  if (offset != 0) draggedRight = offset > 0;
  scrollPages(offset);
}

void PageView::handleRelease(Touch*) {
  doLayout();
  const Layout* page = getPage(curPageIndex);
  if (!page) return;
  if (!usingCustomScrollThreshold) customScrollThreshold = contentSize.width / 2;
  const float x = page->getPositionX();
  const std::ptrdiff_t target = curPageIndex + (x <= -customScrollThreshold ? 1 : x >= customScrollThreshold ? -1 : 0);
  if (getPage(target))
    scrollToPage(target);
  else
    scrollPages(-x);
}

// ---- Placing ----

void PageView::doLayout() {
  if (!std::exchange(doLayoutDirty, false)) return;
  curPageIndex = std::max<std::ptrdiff_t>(0, std::min(curPageIndex, pages.size() - 1));
  for (std::ptrdiff_t i = 0; i < pages.size(); ++i) {
    pages[i]->setPosition(Vec2(contentSize.width * float(i - curPageIndex), 0));
    pages[i]->setContentSize(contentSize);
  }
  autoScrollDistance = 0;  // a turn has arrived; its event still comes
}

// ---- Cloning ----

void PageView::copyOwnProperties(Widget* model) {
  auto* view = dynamic_cast<PageView*>(model);
  if (!view) return;
  Layout::copyOwnProperties(view);
  eventCallback = view->eventCallback;
  editorEventCallback = view->editorEventCallback;
  usingCustomScrollThreshold = view->usingCustomScrollThreshold;
  customScrollThreshold = view->customScrollThreshold;
}

void PageView::cloneChildrenFrom(Widget* model) {
  auto* view = dynamic_cast<PageView*>(model);
  if (!view) return;
  const std::set<Node*> there = matchOwnChildren(view);
  for (Layout* page : view->pages)
    if (!there.contains(page)) addPage(dynamic_cast<Layout*>(page->clone()));
}

}  // namespace engine::ui
