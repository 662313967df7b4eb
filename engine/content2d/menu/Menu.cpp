/*
 * Follows one touch at a time over a layer of items and lays those items out around the layer's
 * origin. A touch that begins on an item is held and the item selected; moving swaps the
 * selection, and the end unselects the item before activating it. Cancelling and pausing share
 * that clean-up but activate nothing. The layouts go through the children in their order and set
 * positions once, so they must be called again after items are added or resized.
 */
#include "engine/content2d/menu/Menu.h"

#include <algorithm>

#include "engine/content2d/menu/MenuItem.h"
#include "engine/director/Director.h"
#include "engine/events/EventDispatcher.h"
#include "engine/events/EventListenerTouchOneByOne.h"
#include "engine/foundation/base/make.h"
#include "engine/foundation/base/numbers.h"
#include "engine/foundation/text/StringUtils.h"
#include "engine/scene/core/touchReach.h"

namespace engine {

// ---- Creation ----

Menu* Menu::createFrom(std::initializer_list<MenuItem*> items) {
  Vector<MenuItem*> list;
  for (MenuItem* item : items) {
    if (!item) break;
    list.pushBack(item);
  }
  return createWithArray(list);
}

Menu* Menu::createWithArray(const Vector<MenuItem*>& items) { return make<Menu, &Menu::initWithArray>(items); }

bool Menu::initWithArray(const Vector<MenuItem*>& items) {
  if (!Layer::init()) return false;
  Size window = Director::getInstance()->getWinSize();
  // With the anchor point ignored, the position places the lower left corner, which puts the
  // children's origin in the middle: in a window of 960 by 640, an item at (0, 0) stands at (480,
  // 320).
  ignoreAnchorPointForPosition(true);
  setAnchorPoint({0.5f, 0.5f});
  setContentSize(window);
  setPosition(window.width / 2, window.height / 2);
  // Rising orders put later items on top, which is also where getItemForTouch starts looking.
  int order = 0;
  for (MenuItem* item : items) addChild(item, order++);
  setCascadeColorEnabled(true);
  setCascadeOpacityEnabled(true);

  auto* listener = EventListenerTouchOneByOne::create();
  listener->setSwallowTouches(true);
  listener->onTouchBegan = [this](Touch* touch, Event* event) { return onTouchBegan(touch, event); };
  listener->onTouchMoved = [this](Touch* touch, Event* event) { onTouchMoved(touch, event); };
  listener->onTouchEnded = [this](Touch* touch, Event* event) { onTouchEnded(touch, event); };
  listener->onTouchCancelled = listener->letGo = [this](Touch* touch, Event* event) { onTouchCancelled(touch, event); };
  eventDispatcher->addEventListenerWithSceneGraphPriority(listener, this);
  return true;
}

std::string Menu::getDescription() const { return StringUtils::format("<Menu | Tag = %d>", tag); }

// ---- Touches ----

MenuItem* Menu::getItemForTouch(Touch* touch) const {
  const auto& all = getChildren();
  for (std::ptrdiff_t i = all.size(); i-- > 0;) {  // the one on top first
    auto* item = dynamic_cast<MenuItem*>(all[i]);
    if (!item || !item->isVisible() || !item->isEnabled()) continue;
    // The touch is converted to the item's own space, so a scaled or turned item is hit where it
    // is seen.
    if (Rect({}, item->getContentSize()).containsPoint(item->convertToNodeSpace(touch->getLocation()))) return item;
  }
  return nullptr;
}

bool Menu::onTouchBegan(Touch* touch, Event*) {
  // A second finger is refused while the first is held.
  if (heldTouch) return false;
  endTracking();  // of a touch whose end was missed
  if (!enabled || !isWithinReach(this, touch->getLocation())) return false;
  RefPtr<MenuItem> item = getItemForTouch(touch);
  if (!item) return false;
  selectedItem = item;
  heldTouch = touch;
  item->selected();
  return true;
}

void Menu::onTouchMoved(Touch* touch, Event*) {
  if (touch != heldTouch) return;
  RefPtr<MenuItem> item = getItemForTouch(touch);
  // Also true when both are null, as the finger moves about between items.
  if (item == selectedItem) return;
  // Off the items the selection becomes null but the touch stays held, so the finger can slide
  // back onto one.
  RefPtr<MenuItem> left = std::exchange(selectedItem, item);
  if (left && left->getParent() == this) left->unselected();
  if (item) item->selected();
}

// Both fields are cleared before the item is called, so a nested or second call finds nothing left
// to unselect.
RefPtr<MenuItem> Menu::endTracking() {
  heldTouch = nullptr;
  RefPtr<MenuItem> item = std::exchange(selectedItem, nullptr);
  if (!item || item->getParent() != this) return nullptr;  // removed while the finger was on it
  item->unselected();
  return item;
}

void Menu::onTouchEnded(Touch* touch, Event*) {
  if (touch != heldTouch) return;
  RefPtr<Menu> self(this);  // the callback may remove it
  RefPtr<MenuItem> item = endTracking();
  // The menu may have been disabled or the item hidden since the touch began, so both are asked
  // again. Activation comes last, when no tracking state is left for the callback to disturb.
  if (item && enabled && item->isVisible() && isStillPressedBy(this, touch)) item->activate();
}

void Menu::onTouchCancelled(Touch* touch, Event*) {
  if (touch == heldTouch) endTracking();
}

void Menu::pause() {
  Layer::pause();
  // With no held touch, later moves and the end of the same finger are ignored.
  endTracking();
}

// ---- Layout ----

void Menu::alignItemsVerticallyWithPadding(float padding) {
  auto heightOf = [](Node* item) { return item->getContentSize().height * item->getScaleY(); };
  // Starts at minus one padding because there is one gap fewer than items. Three items of height
  // 40 with padding 5 give 130, so y starts at 65 and the items go to 45, 0 and -45.
  float height = -padding;
  for (Node* item : getChildren()) height += heightOf(item) + padding;
  float y = height / 2;
  for (Node* item : getChildren()) {
    item->setPosition(0, y - heightOf(item) / 2);
    y -= heightOf(item) + padding;
  }
}

void Menu::alignItemsHorizontallyWithPadding(float padding) {
  auto widthOf = [](Node* item) { return item->getContentSize().width * item->getScaleX(); };
  // The same from left to right: widths 100 and 60 with padding 5 give 165, so x starts at -82.5
  // and the items go to -32.5 and 52.5.
  float width = -padding;
  for (Node* item : getChildren()) width += widthOf(item) + padding;
  float x = -width / 2;
  for (Node* item : getChildren()) {
    item->setPosition(x + widthOf(item) / 2, 0);
    x += widthOf(item) + padding;
  }
}

// The grids measure in whole points, as games count on: only the items' own halves are broken.

namespace {

struct Line {  // a row or a column
  std::ptrdiff_t first, end;
  int count;  // asked for: the last line may hold fewer
};

// Cuts the items into consecutive ranges. Counts of 2 and 3 for 7 items give 0 to 2, 2 to 5 and,
// the counts being used up, 5 to 7. A count below 1 takes all that are left, so the loop always
// advances.
std::vector<Line> linesOf(const ValueVector& counts, std::ptrdiff_t items) {
  std::vector<Line> lines;
  for (std::ptrdiff_t first = 0; first < items; first = lines.back().end) {
    std::ptrdiff_t left = items - first;
    int count = lines.size() < counts.size() ? counts[lines.size()].asInt() : 0;
    if (count < 1) count = int(left);
    lines.push_back({first, first + std::min<std::ptrdiff_t>(count, left), count});
  }
  return lines;
}

// The largest width or height in a line.
template <class Measure>
unsigned largest(const Vector<Node*>& items, const Line& line, const Measure& measure) {
  unsigned size = 0;
  for (auto i = line.first; i < line.end; ++i) size = std::max(size, toUint(measure(items[i]->getContentSize())));
  return size;
}

// Unlike in the single row and column, an item's scale is not counted in the grids.
constexpr auto widthOf = [](const Size& size) { return size.width; };
constexpr auto heightOf = [](const Size& size) { return size.height; };

}  // namespace

void Menu::alignItemsInColumnsWithArray(const ValueVector& itemsPerRow) {
  const auto& items = getChildren();
  auto rows = linesOf(itemsPerRow, items.size());
  Size window = Director::getInstance()->getWinSize();
  std::int64_t height = -5;
  for (const Line& row : rows) height += std::int64_t(largest(items, row, heightOf)) + 5;

  float y = float(height / 2);
  for (const Line& row : rows) {
    // One share more than items leaves equal space at both edges: 3 items in a window of 960 stand
    // at -240, 0 and 240. A last row with 2 of 3 keeps that spacing and fills from the left.
    float cell = window.width / float(row.count + 1.0);
    for (auto i = row.first; i < row.end; ++i)
      items[i]->setPosition(cell * float(i - row.first + 1) - window.width / 2,
                            y - items[i]->getContentSize().height / 2);
    y -= float(std::int64_t(largest(items, row, heightOf)) + 5);
  }
}

void Menu::alignItemsInRowsWithArray(const ValueVector& itemsPerColumn) {
  const auto& items = getChildren();
  auto columns = linesOf(itemsPerColumn, items.size());
  Size window = Director::getInstance()->getWinSize();
  std::int64_t width = -10;
  for (const Line& column : columns) width += std::int64_t(largest(items, column, widthOf)) + 10;

  // Columns stand nearer to each other than they are measured, and items further apart.
  float x = float(-(width / 2));
  for (const Line& column : columns) {
    unsigned columnWidth = largest(items, column, widthOf);
    std::int64_t height = -5;
    for (auto i = column.first; i < column.end; ++i) height += toInt(items[i]->getContentSize().height + 5.0);
    // Counted from the lower edge of the window, hence the half window taken off below. Three
    // items of height 40 give 130, which in a window of 640 puts them at -190, -240 and -290.
    float y = float(height);
    for (auto i = column.first; i < column.end; ++i) {
      items[i]->setPosition(x + float(columnWidth / 2), y - window.height / 2);
      y -= items[i]->getContentSize().height + 10;
    }
    x += float(std::int64_t(columnWidth) + 5);
  }
}

}  // namespace engine
