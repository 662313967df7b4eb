// Where the focus goes in a layout: along a row or a stack from child to child, at its end on to the layout above, and
// on entering to the child that lies nearest. A layout of another kind passes the question on to the one above. What
// has nothing to focus is passed over.
#include <algorithm>
#include <cmath>
#include <limits>

#include "engine/ui/layout/Layout.h"

namespace engine::ui {

namespace {

using Direction = Widget::FocusDirection;

bool isKnown(Direction direction) { return direction >= Direction::LEFT && direction <= Direction::DOWN; }

// ---- Children ----

const Layout* asLayout(const Node* node) { return dynamic_cast<const Layout*>(node); }

// Whether it gives the focus to one of its children.
bool passesFocusOn(const Node* node) {
  const Layout* layout = asLayout(node);
  return layout && layout->isPassFocusToChild();
}

bool canTakeFocus(const Node* node) {
  auto* widget = dynamic_cast<const Widget*>(node);
  if (!widget || !widget->isFocusEnabled() || !widget->isEnabled() || !widget->isVisible()) return false;
  if (!passesFocusOn(widget)) return true;
  const Layout* container = asLayout(widget)->focusContainer();
  return container ? canTakeFocus(container) : std::ranges::any_of(widget->getChildren(), canTakeFocus);
}

// The first from this place on that can take the focus.
Widget* candidateFrom(const Layout* layout, std::ptrdiff_t place, int step, bool loops) {
  const Vector<Node*>& children = layout->getChildren();
  for (std::ptrdiff_t left = children.size(); left > 0; --left, place += step) {
    if (place < 0 || place >= children.size()) {
      if (!loops) return nullptr;
      place = step > 0 ? 0 : children.size() - 1;
    }
    if (canTakeFocus(children[place])) return dynamic_cast<Widget*>(children[place]);
  }
  return nullptr;
}

bool runsAlong(const Layout* layout, Direction direction) {
  const bool sideways = direction == Direction::LEFT || direction == Direction::RIGHT;
  return layout->getLayoutType() == (sideways ? Layout::Type::HORIZONTAL : Layout::Type::VERTICAL);
}

// ---- Distances ----

Size accumulatedChildSize(const Layout* layout) {
  Size sum;
  int count = 0;
  for (Node* child : layout->getChildren()) {
    if (const Layout* inner = asLayout(child)) {
      sum = sum + accumulatedChildSize(inner);
    } else if (auto* widget = dynamic_cast<Widget*>(child)) {
      const Margin margin = widget->getLayoutParameter() ? widget->getLayoutParameter()->getMargin() : Margin();
      sum = sum + widget->getContentSize() + Size((margin.left + margin.right) / 2, (margin.top + margin.bottom) / 2);
      ++count;
    }
  }
  if (count && layout->getLayoutType() == Layout::Type::HORIZONTAL) sum.height /= float(count);
  if (count && layout->getLayoutType() == Layout::Type::VERTICAL) sum.width /= float(count);
  return sum;
}

Vec2 worldCentreOf(Widget* widget) {
  const Size size = passesFocusOn(widget) ? accumulatedChildSize(asLayout(widget)) : widget->getContentSize();
  return widget->convertToWorldSpace({size.width / 2, size.height / 2});
}

// Not scrolled away, nor on a page that is turned away.
bool isInSight(Widget* widget) { return widget->isClippingParentContainsPoint(worldCentreOf(widget)); }

Widget* firstPlainWidgetInSight(const Layout* layout) {
  for (Node* child : layout->getChildren()) {
    const Layout* inner = asLayout(child);
    auto* widget = dynamic_cast<Widget*>(child);
    if (Widget* found = inner ? firstPlainWidgetInSight(inner) : widget; found && isInSight(found)) return found;
  }
  return nullptr;
}

// Less is better: the distance for the nearest, its negative for the farthest. A layout is as good as its best widget.
float focusCost(Widget* widget, const Vec2& from, bool nearest) {
  constexpr float outOfSight = 1e6f;  // taken only when there is no other
  if (!passesFocusOn(widget))
    return (worldCentreOf(widget) - from).length() * (nearest ? 1 : -1) + (isInSight(widget) ? 0 : outOfSight);
  float best = std::numeric_limits<float>::max();
  for (Node* child : widget->getChildren())
    if (canTakeFocus(child)) best = std::min(best, std::trunc(focusCost(dynamic_cast<Widget*>(child), from, nearest)));
  return best;
}

int bestFocusChildIndex(const Layout* layout, Widget* base, bool nearest) {
  const bool measures = base && base != layout;
  const Vec2 from = measures ? worldCentreOf(base) : Vec2();
  const Vector<Node*>& children = layout->getChildren();
  float best = std::numeric_limits<float>::infinity();
  int result = 0;
  for (int i = 0; i < children.size(); ++i) {
    if (!canTakeFocus(children[i])) continue;
    const float cost = measures ? focusCost(dynamic_cast<Widget*>(children[i]), from, nearest) : 0;
    if (cost >= best) continue;
    best = cost;
    result = i;
  }
  return result;
}

}  // namespace

// The layout that has the focus is asked by a key, with itself as `current`; any other by the child that passes it on.
Widget* Layout::findNextFocusedWidget(FocusDirection direction, Widget* current) {
  if (!current || !isKnown(direction)) return current;
  const Layout* container = focusContainer();
  const bool isOnTurnedPage = container && current != container && current->getParent() == this;
  if ((isOnTurnedPage || (isFocused() && current == this)) && passesFocusOn(this) && canTakeFocus(this))
    return giveFocusTo(this, direction);
  if (!current->isFocused() && !asLayout(current)) return current;
  // When a list is asked, its container has come to the end of the rows, and only a loop begins anew.
  if (runsAlong(this, direction) && (loopFocus || current != container) && takesTouches()) {
    const int step = direction == FocusDirection::RIGHT || direction == FocusDirection::DOWN ? 1 : -1;
    if (Widget* next = candidateFrom(this, getChildren().getIndex(current) + step, step, loopFocus))
      return giveFocusTo(next, direction);
  }
  Widget* found = Widget::findNextFocusedWidget(direction, this);
  return found == this ? current : found;
}

Widget* Layout::giveFocusTo(Widget* target, FocusDirection direction) {
  Widget* base = getCurrentFocusedWidget();
  while (passesFocusOn(target)) target = static_cast<Layout*>(target)->chooseFocusChild(direction, base);
  const WeakPtr<Widget> watched = target;
  dispatchFocusEvent(base, target);
  return watched;
}

Widget* Layout::chooseFocusChild(FocusDirection direction, Widget* base) {
  if (Layout* container = focusContainer()) return container;
  chooseChildSearchRule(direction, base);
  const auto choose = passFocusCallback;
  return candidateFrom(this, choose ? choose(direction, base) : 0, 1, true);
}

// The nearest if the layout lies ahead; else the focus has gone round, and comes in from the far side.
void Layout::chooseChildSearchRule(FocusDirection direction, Widget* base) {
  Widget* first = firstPlainWidgetInSight(this);
  if (!base || !first) return;
  const Vec2 from = worldCentreOf(base), to = worldCentreOf(first);
  const bool ahead[] = {to.x <= from.x, from.x <= to.x, from.y <= to.y, to.y <= from.y};  // by direction
  useChildSearchRule(ahead[int(direction)]);
}

void Layout::useChildSearchRule(bool nearest) {
  passFocusCallback = [this, nearest](FocusDirection, Widget* base) {
    return bestFocusChildIndex(this, base, nearest);
  };
}

}  // namespace engine::ui
