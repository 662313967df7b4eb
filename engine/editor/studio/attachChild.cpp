/*
 * Chooses the way to join by the real class of the parent. A parent that is no widget takes the
 * child at once. Page views and list views come next and return, so their children are not
 * shifted, as pages and items go in by calls of their own.
 */
#include "engine/editor/studio/attachChild.h"

#include "engine/editor/studio/Load.h"
#include "engine/ui/layout/Layout.h"
#include "engine/ui/scroll/ListView.h"
#include "engine/ui/scroll/PageView.h"

namespace studio {

using namespace engine;

namespace {

// The action of a nested file would keep it alive for ever.
void drop(Node* child, const char* reason) {
  Load::report("\"" + child->getName() + "\" is left out: " + reason);
  child->cleanup();
}

void shiftByAnchorPoint(const Node* parent, ui::Widget* child) {
  // Both forms of the position must move: for a parent 200 wide with its anchor in the middle, the
  // percentage grows by 0.5 and the position by 100.
  if (child->getPositionType() == ui::Widget::PositionType::PERCENT)
    child->setPositionPercent(child->getPositionPercent() + parent->getAnchorPoint());
  child->setPosition(child->getPosition() + parent->getAnchorPointInPoints());
}

}  // namespace

void attachChild(Node* parent, Node* child, ChildOrigin origin) {
  if (!child) return;
  if (!dynamic_cast<ui::Widget*>(parent)) return parent->addChild(child);
  auto* widget = dynamic_cast<ui::Widget*>(child);
  if (auto* pages = dynamic_cast<ui::PageView*>(parent)) {
    auto* page = dynamic_cast<ui::Layout*>(child);
    return page ? pages->addPage(page) : drop(child, "a page view takes only layouts");
  }
  if (auto* list = dynamic_cast<ui::ListView*>(parent))
    return widget ? list->pushBackCustomItem(widget) : drop(child, "a list view takes only widgets");
  if (widget && origin == ChildOrigin::ANCHOR_POINT && !dynamic_cast<ui::Layout*>(parent))
    shiftByAnchorPoint(parent, widget);
  parent->addChild(child);
}

}  // namespace studio
