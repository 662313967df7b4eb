#include "engine/extensions/TableView.h"

#include <algorithm>

#include "engine/events/Touch.h"
#include "engine/foundation/base/log.h"
#include "kit/during.h"

namespace engine::extension {

using enum ScrollView::Direction;
using enum TableView::VerticalFillOrder;

TableView* TableView::create(TableViewDataSource* dataSource, const Size& viewSize, Node* container) {
  auto* table = make<TableView, &TableView::initWithViewSize>(viewSize, container);
  if (!table) return nullptr;
  table->setDataSource(dataSource);
  table->computeCellPositions();
  table->_updateContentSize();
  return table;
}

bool TableView::initWithViewSize(const Size& size, Node* node) {
  if (!ScrollView::initWithViewSize(size, node)) return false;
  setDirection(VERTICAL);
  ScrollView::setDelegate(this);
  return true;
}

// ---- Measuring ----

std::ptrdiff_t TableView::countRows() {
  const std::ptrdiff_t count = dataSource ? dataSource->numberOfCellsInTableView(this) : 0;
  if (count >= 0 && count <= MOST_ROWS) return count;
  if (!std::exchange(toldOfBadCount, true)) log("TableView: it can't have %td rows", count);
  return 0;
}

void TableView::computeCellPositions() {
  const std::ptrdiff_t count = countRows();
  std::vector<float> positions{0};
  positions.reserve(count + 1);
  for (std::ptrdiff_t index = 0; index < count && dataSource; ++index) {
    const Size size = dataSource->tableCellSizeForIndex(this, index);
    positions.push_back(positions.back() + (direction == HORIZONTAL ? size.width : size.height));
  }
  cellPositions = std::move(positions);
}

void TableView::_updateContentSize() {
  Size size = getViewSize();
  (direction == HORIZONTAL ? size.width : size.height) = cellPositions.back();
  setContentSize(measuredRows() > 0 ? size : Size());
  if (std::exchange(oldDirection, direction) == direction) return;
  stopAnimation();  // the rest of its way would be added to the start
  setContentOffset({0, direction == HORIZONTAL ? 0 : minContainerOffset().y});
}

float TableView::hiddenLength() const {
  const Vec2 least = minContainerOffset();
  return std::max(0.0f, -(direction == HORIZONTAL ? least.x : least.y));
}

// The row at the top or at the left stays there. When the list was at its other end, it still is.
void TableView::setViewSize(const Size& size) {
  if (size == getViewSize()) return;
  const Vec2 offset = destination();
  const float hidden = hiddenLength();
  // From the top or from the left.
  const float scrolled = direction == HORIZONTAL ? -offset.x : offset.y - minContainerOffset().y;
  ScrollView::setViewSize(size);
  if (measuredRows() == 0 || oldDirection != direction) return;  // reloadData is still to come
  RefPtr<Node> self(this);
  _updateContentSize();
  const bool wasAtEnd = hidden - scrolled < std::min(scrolled, 1.0f);
  const float scrolledNow = wasAtEnd ? hiddenLength() : std::clamp(scrolled, 0.0f, hiddenLength());
  if (!isTouchMoved())  // else the finger holds the content
    shiftContent(direction == HORIZONTAL ? Vec2(-scrolledNow - offset.x, 0)
                                         : Vec2(0, minContainerOffset().y + scrolledNow - offset.y));
  showRowsInSight(countRows());  // first, since the game may have fewer rows by now
  for (const auto& [index, cell] : std::map(usedCells)) place(index, cell);
}

float TableView::alongRows(const Vec2& point) const {
  if (direction == HORIZONTAL) return point.x;
  return fillOrder == TOP_DOWN ? getContentSize().height - point.y : point.y;
}

// Among the first `rows`, which are measured. What lies before them or behind is in the nearest.
std::ptrdiff_t TableView::indexAtOffset(const Vec2& point, std::ptrdiff_t rows) const {
  const float wanted = alongRows(point);
  std::ptrdiff_t low = 0, high = rows - 1;
  while (low <= high) {
    const std::ptrdiff_t middle = low + (high - low) / 2;
    if (wanted < cellPositions[middle])
      high = middle - 1;
    else if (wanted <= cellPositions[middle + 1])
      return middle;
    else
      low = middle + 1;
  }
  return std::min(low, rows - 1);
}

// ---- Rows ----

void TableView::reloadData() {
  RefPtr<Node> self(this);
  for (const auto& [index, cell] : std::map(usedCells)) recycle(index);
  oldDirection.reset();
  computeCellPositions();
  _updateContentSize();
  scrollViewDidScroll(this);
}

TableViewCell* TableView::cellAtIndex(std::ptrdiff_t index) const {
  const auto found = usedCells.find(index);
  return found == usedCells.end() ? nullptr : found->second.get();
}

void TableView::updateCellAtIndex(std::ptrdiff_t index) {
  RefPtr<Node> self(this);
  if (index < 0 || index >= countRows()) return;
  const bool pressed = touchedCell && touchedCell == cellAtIndex(index) && !highlighting;
  recycle(index);
  showRow(index);
  if (pressed && touches.size() == 1) highlight(cellAtIndex(index));  // it is the same row for the player
}

void TableView::insertCellAtIndex(std::ptrdiff_t index) {
  RefPtr<Node> self(this);
  if (index < 0 || index >= countRows()) return;
  moveRows(index, 1);
  showRow(index);
}

void TableView::removeCellAtIndex(std::ptrdiff_t index) {
  RefPtr<Node> self(this);
  if (index < 0 || index >= measuredRows()) return;  // the data source does not count it any more
  recycle(index);
  if (!usedCells.contains(index)) moveRows(index + 1, -1);  // else the delegate has reloaded
}

// The rows from `first` on have other numbers now.
void TableView::moveRows(std::ptrdiff_t first, int step) {
  for (auto& [before, cell] : std::exchange(usedCells, {})) {
    const std::ptrdiff_t index = before < first ? before : before + step;
    cell->setIdx(index);
    usedCells[index] = cell;
  }

  // An empty list that does not bounce stands at the top of its window. The first thing in a bag would lie above it.
  if (measuredRows() == 0 && direction == HORIZONTAL && !isBounceable()) oldDirection.reset();
  const float heightBefore = getContentSize().height;
  const bool keepsOffset = oldDirection == direction;
  computeCellPositions();
  _updateContentSize();
  // The container grows upwards, but rows that hang from its top shall stay where they are seen.
  if (keepsOffset && fillOrder == TOP_DOWN && direction != HORIZONTAL)
    shiftContent({0, (heightBefore - getContentSize().height) * container->getScaleY()});
  for (const auto& [index, cell] : std::map(usedCells)) place(index, cell);
  if (!isDragging()) moveContainerInside(false);
  showRowsInSight(countRows());
}

TableViewCell* TableView::dequeueCell() {
  if (freeCells.empty()) return nullptr;
  TableViewCell* cell = freeCells.front();
  cell->retain();
  freeCells.erase(0);
  return autoreleased(cell);
}

void TableView::setVerticalFillOrder(VerticalFillOrder order) {
  if (std::exchange(fillOrder, order) != order && !usedCells.empty()) reloadData();
}

// ---- Cells come and go ----

void TableView::scrollViewDidScroll(ScrollView*) {
  RefPtr<Node> self(this);
  if (countRows() == 0) return;
  if (tableDelegate) tableDelegate->scrollViewDidScroll(this);
  showRowsInSight(countRows());
}

void TableView::showRowsInSight(std::ptrdiff_t count) {
  const std::ptrdiff_t rows = std::min(count, measuredRows());
  std::ptrdiff_t first = 0, last = -1;
  if (rows > 0 && container->getScaleX() != 0 && container->getScaleY() != 0) {
    Vec2 start = -getContentOffset();
    Vec2 end =
        start + Vec2(getViewSize().width / container->getScaleX(), getViewSize().height / container->getScaleY());
    if (fillOrder == TOP_DOWN) std::swap(start.y, end.y);
    first = indexAtOffset(start, rows);
    last = indexAtOffset(end, rows);
  }

  std::vector<std::ptrdiff_t> leaving;
  for (const auto& [index, cell] : usedCells)
    if (index < first || index > last) leaving.push_back(index);
  std::reverse(std::ranges::upper_bound(leaving, last), leaving.end());  // from both ends inwards
  for (std::ptrdiff_t index : leaving) recycle(index);
  for (std::ptrdiff_t index = first; index <= last; ++index) showRow(index);
}

void TableView::showRow(std::ptrdiff_t index) {
  auto isOpen = [&] { return dataSource && index < measuredRows() && !usedCells.contains(index); };
  if (!isOpen()) return;
  RefPtr<TableViewCell> cell = dataSource->tableCellAtIndex(this, index);
  if (!cell) {
    if (!std::exchange(toldOfMissingCell, true)) log("TableView: there is no cell for row %td", index);
    return;
  }
  if (!isOpen()) return;
  // A data source may keep its cells, and hand out one that is free or shows another row.
  freeCells.eraseObject(cell);
  std::erase_if(usedCells, [&](const auto& entry) { return entry.second == cell; });
  usedCells[index] = cell;
  place(index, cell);
  if (cellAtIndex(index) != cell || cell->getParent() == container) return;
  container->addChild(cell);
  if (cellAtIndex(index) == cell && cell->getParent() != container) usedCells.erase(index);  // it holds the table
}

void TableView::place(std::ptrdiff_t index, TableViewCell* cell) {
  if (index >= measuredRows()) return;
  const float height = fillOrder == TOP_DOWN && dataSource ? dataSource->tableCellSizeForIndex(this, index).height : 0;
  if (index >= measuredRows() || cellAtIndex(index) != cell) return;
  Vec2 corner = direction == HORIZONTAL ? Vec2(cellPositions[index], 0) : Vec2(0, cellPositions[index]);
  if (fillOrder == TOP_DOWN) corner.y = getContentSize().height - corner.y - height;
  cell->setAnchorPoint({});
  cell->setPosition(corner);
  cell->setIdx(index);
}

void TableView::recycle(std::ptrdiff_t index) {
  RefPtr<TableViewCell> cell = cellAtIndex(index);
  if (!cell) return;
  usedCells.erase(index);  // first, so that a delegate which reloads does not hear of it again
  if (cell == touchedCell) unhighlight();
  if (tableDelegate) tableDelegate->tableCellWillRecycle(this, cell);
  if (cellAtIndex(cell->getIdx()) == cell) return;  // handed out again meanwhile
  cell->reset();
  container->removeChild(cell, true);
  seen.forget(cell);
  if (cell->getIdx() < 0) freeCells.pushBack(cell);
}

// ---- Touches ----

bool TableView::onTouchBegan(Touch* touch, Event* event) {
  RefPtr<Node> self(this);
  const bool stops = isFlying();
  if (!ScrollView::onTouchBegan(touch, event)) return false;
  unhighlight();  // two fingers are no tap
  if (stops || touches.size() != 1) return true;
  const Vec2 point = container->convertTouchToNodeSpace(touch);
  if (alongRows(point) < 0 || alongRows(point) > cellPositions.back()) return true;
  highlight(cellAtIndex(indexAtOffset(point, measuredRows())));
  return true;
}

void TableView::onTouchMoved(Touch* touch, Event* event) {
  RefPtr<Node> self(this);
  ScrollView::onTouchMoved(touch, event);
  if (isTouchMoved()) unhighlight();
}

void TableView::onTouchEnded(Touch* touch, Event* event) {
  RefPtr<Node> self(this);
  RefPtr<TableViewCell> cell = touchedCell;
  const bool tapped =
      cell && isInView(touch->getLocation()) && isStillPressedBy(this, touch) && !isTakenFrom(this, touch);
  unhighlight();
  if (tapped && tableDelegate && cellAtIndex(cell->getIdx()) == cell) tableDelegate->tableCellTouched(this, cell);
  ScrollView::onTouchEnded(touch, event);
}

void TableView::dropTouches() {
  RefPtr<Node> self(this);
  ScrollView::dropTouches();
  unhighlight();
}

void TableView::highlight(RefPtr<TableViewCell> cell) {
  touchedCell = cell;
  const kit::During highlight(highlighting, true);
  if (cell && tableDelegate) tableDelegate->tableCellHighlight(this, cell);
}

void TableView::unhighlight() {
  RefPtr<TableViewCell> cell = std::exchange(touchedCell, nullptr);
  if (cell && tableDelegate) tableDelegate->tableCellUnhighlight(this, cell);
}

void TableView::visit(Renderer* renderer, const Mat4& parentTransform, unsigned parentFlags) {
  if (visitClipped(renderer, parentTransform, parentFlags)) rest(typeid(TableView));
}

}  // namespace engine::extension
