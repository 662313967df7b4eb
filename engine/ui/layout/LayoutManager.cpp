/*
 * Computes positions for the widgets of a layout in one pass. Each manager first collects the
 * elements that carry its kind of parameter, then turns gravity or alignment into a Side on each
 * axis and lets placeAgainst find the position within or beside a box. The linear managers shrink
 * or shift that box after each widget, so the order of the elements decides the result. The
 * relative one repeats its rounds until no further widget can be placed.
 */
#include "engine/ui/layout/LayoutManager.h"

#include <algorithm>
#include <vector>

#include "engine/foundation/base/make.h"
#include "engine/ui/Widget.h"

namespace engine::ui {

namespace {

using Gravity = LinearLayoutParameter::LinearGravity;
using Align = RelativeLayoutParameter::RelativeAlign;

// On one axis, against a box: inside it at its low end, its middle or its high end, or outside of it.
enum Side { LOW, MIDDLE, HIGH, BEFORE, AFTER };

// Finds the low edge for the side, then adds the anchor's share, as a node's position is that of
// its anchor point. With HIGH, start 0, room 100, extent 20 and anchor 0.5, the low edge is 80 and
// the result 90.
float placeOnAxis(Side side, float start, float room, float extent, float anchor) {
  const float lowEdges[] = {start, start + (room - extent) / 2, start + room - extent, start - extent, start + room};
  return lowEdges[side] + anchor * extent;
}

Vec2 placeAgainst(const Rect& box, Side x, Side y, const Widget* widget) {
  const Size& size = widget->getContentSize();
  const Vec2& anchor = widget->getAnchorPoint();
  return {placeOnAxis(x, box.origin.x, box.size.width, size.width, anchor.x),
          placeOnAxis(y, box.origin.y, box.size.height, size.height, anchor.y)};
}

// Away from the edge that the widget lies against.
float marginOnAxis(Side side, float low, float high) {
  // LOW and AFTER move up the axis by the low margin, HIGH and BEFORE down it by the high one. A
  // centred widget ignores its margins.
  return side == MIDDLE ? 0 : side == LOW || side == AFTER ? low : -high;
}

template <class Parameter>
struct Element {
  Widget* widget;
  const Parameter* parameter;
  bool placed = false;
};

// Keeps the order of layoutElements. The pointers are borrowed, so the list is meant for a single
// pass.
template <class Parameter>
std::vector<Element<Parameter>> elementsWith(const LayoutProtocol* layout) {
  std::vector<Element<Parameter>> elements;
  for (Node* node : layout->layoutElements())
    if (auto* widget = dynamic_cast<Widget*>(node))
      if (auto* parameter = dynamic_cast<Parameter*>(widget->getLayoutParameter()))
        elements.push_back({widget, parameter});
  return elements;
}

// By RelativeAlign.
constexpr struct {
  // Indexed by the number of the RelativeAlign value, so both must keep the same order: ABOVE_LEFT
  // is 10 and finds {LOW, AFTER}.
  Side x, y;
} sidesOfAlign[] = {
    {LOW, HIGH},                                       // none
    {LOW, HIGH},    {MIDDLE, HIGH},   {HIGH, HIGH},    // in the parent: at the top
    {LOW, MIDDLE},  {MIDDLE, MIDDLE}, {HIGH, MIDDLE},  // half way
    {LOW, LOW},     {MIDDLE, LOW},    {HIGH, LOW},     // at the bottom
    {LOW, AFTER},   {MIDDLE, AFTER},  {HIGH, AFTER},   // above the sibling
    {BEFORE, HIGH}, {BEFORE, MIDDLE}, {BEFORE, LOW},   // left of it
    {AFTER, HIGH},  {AFTER, MIDDLE},  {AFTER, LOW},    // right of it
    {LOW, BEFORE},  {MIDDLE, BEFORE}, {HIGH, BEFORE},  // below it
};

using Relative = Element<RelativeLayoutParameter>;

// An empty name matches nothing; otherwise it would find the first widget that was given no
// relative name. Among duplicates the first wins.
const Relative* findReferenceWidget(const std::string& name, const std::vector<Relative>& siblings) {
  auto named = [&name](const Relative& sibling) { return sibling.parameter->getRelativeName() == name; };
  const auto found = name.empty() ? siblings.end() : std::ranges::find_if(siblings, named);
  return found == siblings.end() ? nullptr : &*found;
}

// False while its sibling has no place yet.
bool positionAgainstReference(const Relative& element, const std::vector<Relative>& siblings, const Size& room) {
  const Align align = element.parameter->getAlign();
  // A number outside the enum would index past the table, so such a widget goes to the origin
  // without margins.
  if (align < Align::NONE || align > Align::BELOW_RIGHT) {
    element.widget->setPosition(Vec2());
    return true;
  }
  const auto [x, y] = sidesOfAlign[int(align)];
  Vec2 position;
  // If no sibling bears the name, neither branch sets the position, and the widget lands at the
  // origin plus its margins.
  if (align < Align::ABOVE_LEFT) {
    position = placeAgainst({Vec2(), room}, x, y, element.widget);
  } else if (const Relative* reference = findReferenceWidget(element.parameter->getRelativeToWidgetName(), siblings)) {
    // The sibling still has its position from before this pass, so the widget must wait for a
    // later round.
    if (!reference->placed) return false;
    const Widget* sibling = reference->widget;
    // The box is the sibling's own extent, without its margins.
    const Rect box(Vec2(sibling->getLeftBoundary(), sibling->getBottomBoundary()), sibling->getContentSize());
    position = placeAgainst(box, x, y, element.widget);
  }
  const Margin& margin = element.parameter->getMargin();
  position += Vec2(marginOnAxis(x, margin.left, margin.right), marginOnAxis(y, margin.bottom, margin.top));
  element.widget->setPosition(position);
  return true;
}

}  // namespace

LinearVerticalLayoutManager* LinearVerticalLayoutManager::create() {
  return autoreleased(new LinearVerticalLayoutManager);
}

void LinearVerticalLayoutManager::doLayout(LayoutProtocol* layout) {
  Rect room(Vec2(), layout->layoutContentSize());  // what is left of it
  for (const auto& element : elementsWith<LinearLayoutParameter>(layout)) {
    const Gravity gravity = element.parameter->getGravity();
    const Side across = gravity == Gravity::RIGHT ? HIGH : gravity == Gravity::CENTER_HORIZONTAL ? MIDDLE : LOW;
    const Margin& margin = element.parameter->getMargin();
    const Vec2 position = placeAgainst(room, across, HIGH, element.widget);
    element.widget->setPosition(position.x + margin.left, position.y - margin.top);
    // In a height of 100, a widget 20 high with margins of 5 above and 3 below has its bottom at
    // 75, and the next one starts from 72.
    room.size.height = element.widget->getBottomBoundary() - margin.bottom;
  }
}

LinearHorizontalLayoutManager* LinearHorizontalLayoutManager::create() {
  return autoreleased(new LinearHorizontalLayoutManager);
}

void LinearHorizontalLayoutManager::doLayout(LayoutProtocol* layout) {
  Rect room(Vec2(), layout->layoutContentSize());
  for (const auto& element : elementsWith<LinearLayoutParameter>(layout)) {
    const Gravity gravity = element.parameter->getGravity();
    const Side across = gravity == Gravity::BOTTOM ? LOW : gravity == Gravity::CENTER_VERTICAL ? MIDDLE : HIGH;
    const Margin& margin = element.parameter->getMargin();
    element.widget->setPosition(placeAgainst(room, LOW, across, element.widget) + Vec2(margin.left, -margin.top));
    // Only the start moves on. The width may stay as it was, because the LOW edge doesn't depend
    // on it.
    room.origin.x = element.widget->getRightBoundary() + margin.right;
  }
}

RelativeLayoutManager* RelativeLayoutManager::create() { return autoreleased(new RelativeLayoutManager); }

void RelativeLayoutManager::doLayout(LayoutProtocol* layout) {
  std::vector<Relative> elements = elementsWith<RelativeLayoutParameter>(layout);
  // Each round but the last places at least one widget, so this ends even with a circle of
  // references. If C refers to B and B to A, and they are listed as C, B, A, the first round
  // places A, the second B, the third C, and a fourth finds nothing to do.
  for (bool progress = true; progress;) {
    progress = false;
    for (Relative& element : elements)
      if (!element.placed && positionAgainstReference(element, elements, layout->layoutContentSize()))
        element.placed = progress = true;
  }
}

}  // namespace engine::ui
