#include "engine/ui/scroll/ListView.h"

#include <algorithm>

#include "engine/foundation/base/ObjectFactory.h"
#include "engine/foundation/base/make.h"

namespace engine::ui {

namespace {

const ObjectFactory::TInfo factoryEntry("ListView", ListView::createInstance);

using LinearGravity = LinearLayoutParameter::LinearGravity;

constexpr struct {
  ListView::Gravity ofList;
  ScrollView::Direction direction;
  LinearGravity ofItem;
} gravities[] = {
    {ListView::Gravity::LEFT, ScrollView::Direction::VERTICAL, LinearGravity::LEFT},
    {ListView::Gravity::RIGHT, ScrollView::Direction::VERTICAL, LinearGravity::RIGHT},
    {ListView::Gravity::CENTER_HORIZONTAL, ScrollView::Direction::VERTICAL, LinearGravity::CENTER_HORIZONTAL},
    {ListView::Gravity::TOP, ScrollView::Direction::HORIZONTAL, LinearGravity::TOP},
    {ListView::Gravity::BOTTOM, ScrollView::Direction::HORIZONTAL, LinearGravity::BOTTOM},
    {ListView::Gravity::CENTER_VERTICAL, ScrollView::Direction::HORIZONTAL, LinearGravity::CENTER_VERTICAL},
};

}  // namespace

ListView* ListView::create() { return make<ListView>(); }

bool ListView::init() {
  if (!ScrollView::init()) return false;
  setLayoutType(Type::VERTICAL);
  innerContainer->setChildRemovedCallback([list = WeakPtr<ListView>(this)](Node* child) {
    if (list && list->items.eraseObject(dynamic_cast<Widget*>(child))) list->requestRefreshView();
  });
  return true;
}

// ---- Items ----

void ListView::setItemModel(Widget* model) {
  if (model) itemModel = model;
}

void ListView::insertDefaultItem(std::ptrdiff_t index) {
  if (itemModel) insertCustomItem(itemModel->clone(), index);
}

void ListView::insertCustomItem(Widget* item, std::ptrdiff_t index) {
  if (!item || index < 0 || index > items.size()) return;
  const RefPtr<Widget> self = this, kept = item;
  insertChild(item, index, item->getLocalZOrder(), item->getTag());
  applyItemLayoutParameter(item);
  requestRefreshView();
}

// ---- Placing ----

void ListView::setDirection(Direction value) {
  if (value != Direction::VERTICAL && value != Direction::HORIZONTAL) return;
  setLayoutType(value == Direction::VERTICAL ? Type::VERTICAL : Type::HORIZONTAL);
  if (std::exchange(direction, value) != value) requestRefreshView();
}

void ListView::setGravity(Gravity value) {
  if (std::exchange(gravity, value) != value) requestRefreshView();
}

void ListView::setItemsMargin(float margin) {
  if (std::exchange(itemsMargin, margin) != margin) requestRefreshView();
}

void ListView::requestRefreshView() {
  refreshViewDirty = true;
  wake();
}

void ListView::refreshView() { setInnerContainerSize(arrangeItems()); }

Size ListView::arrangeItems() {
  const bool vertical = direction == Direction::VERTICAL;
  float total = itemsMargin * float(items.size() - 1);
  for (int i = 0; i < items.size(); ++i) {
    items[i]->setLocalZOrder(i);
    applyItemLayoutParameter(items[i]);
    total += vertical ? items[i]->getContentSize().height : items[i]->getContentSize().width;
  }
  return vertical ? Size(contentSize.width, std::max(total, contentSize.height))
                  : Size(std::max(total, contentSize.width), contentSize.height);
}

void ListView::doLayout() {
  const bool isBack = doLayoutDirty;  // in a scene. Its listener hears of that only if a row has grown meanwhile
  Layout::doLayout();
  const bool isOutdated = std::exchange(refreshViewDirty, false);
  if (!isOutdated && !isBack) return;
  const Size area = arrangeItems();
  if (isOutdated || area != getInnerContainerSize()) setInnerContainerSize(area);
}

void ListView::applyItemLayoutParameter(Widget* item) {
  if (!item->getLayoutParameter()) item->setLayoutParameter(LinearLayoutParameter::create());
  Margin margin;
  if (item != getItem(0)) (direction == Direction::VERTICAL ? margin.top : margin.left) = itemsMargin;
  item->getLayoutParameter()->setMargin(margin);
  if (auto* linear = dynamic_cast<LinearLayoutParameter*>(item->getLayoutParameter()))
    for (const auto& row : gravities)
      if (row.ofList == gravity && row.direction == direction) linear->setGravity(row.ofItem);
}

void ListView::onContentSizeChanged() {
  if (!contentSize.equals(sizeInScene)) requestRefreshView();
  ScrollView::onContentSizeChanged();
}

// ---- Children ----

void ListView::addChild(Node* child, int order, int childTag) { insertChild(child, items.size(), order, childTag); }

void ListView::addChild(Node* child, int order, const std::string& childName) {
  insertChild(child, items.size(), order, childName);
}

// It is an item before it enters, where a handler may remove it again. One that is an item already moves.
template <class TagOrName>
void ListView::insertChild(Node* child, std::ptrdiff_t index, int order, const TagOrName& tagOrName) {
  const RefPtr<Widget> self = this, item = dynamic_cast<Widget*>(child);
  if (item && item->getParent() == innerContainer) items.eraseObject(item);
  if (item) items.insert(std::min(index, items.size()), item);
  ScrollView::addChild(child, order, tagOrName);
  if (item && item->getParent() != innerContainer) items.eraseObject(item);
}

void ListView::removeAllChildrenWithCleanup(bool cleanup) {
  items.clear();
  ScrollView::removeAllChildrenWithCleanup(cleanup);
}

void ListView::interceptTouchFromChild(TouchEventType type, Widget* sender, Touch* touch) {
  ScrollView::interceptTouchFromChild(type, sender, touch);
  if (type == TouchEventType::MOVED) return;
  for (Widget* widget = sender; widget; widget = widget->getParentWidget())
    if (widget->getParent() == innerContainer) curSelectedIndex = getIndex(widget);
  if (sender->isHighlighted())
    emitEvent(selectionCallback, type == TouchEventType::BEGAN ? EventType::SELECTION_START : EventType::SELECTION_END);
}

// ---- Cloning ----

void ListView::copyOwnProperties(Widget* model) {
  auto* list = dynamic_cast<ListView*>(model);
  if (!list) return;
  ScrollView::copyOwnProperties(list);
  setItemModel(list->itemModel);
  setItemsMargin(list->itemsMargin);
  setGravity(list->gravity);
  selectionCallback = list->selectionCallback;
}

void ListView::cloneChildrenFrom(Widget* model) {
  auto* list = dynamic_cast<ListView*>(model);
  if (!list) return;
  const std::set<Node*> there = matchOwnChildren(list);
  for (Widget* item : list->items)
    if (!there.contains(item)) pushBackCustomItem(item->clone());
}

}  // namespace engine::ui
