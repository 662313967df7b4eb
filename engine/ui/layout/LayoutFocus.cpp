// Where the focus goes in a layout: along a row or a stack from child to child, at its end on to the layout above, and
// on entering to the child that lies nearest. The layouts ask each other until one has the answer.
#include <algorithm>
#include <cmath>
#include <limits>
#include <vector>

#include "engine/ui/layout/Layout.h"

namespace engine::ui {

namespace {

using Direction = Widget::FocusDirection;

// ---- The search that is under way ----

// No question is answered twice and no layout entered twice, so every search ends.
struct Question {
  RefPtr<Layout> layout;
  RefPtr<Widget> current;
  bool handsOn;
};
std::vector<Question> questions;

bool wasEntered(const Widget* widget) {
  return std::ranges::any_of(questions, [=](const Question& asked) { return asked.handsOn && asked.layout == widget; });
}

Widget* focusThatStays(Widget* current) {
  Widget* focused = Widget::getCurrentFocusedWidget();
  return focused ? focused : current;
}

// ---- Children ----

Layout* asLayout(Node* node) { return dynamic_cast<Layout*>(node); }

Widget* asFocusable(Node* node) {
  auto* widget = dynamic_cast<Widget*>(node);
  return widget && widget->isFocusEnabled() ? widget : nullptr;
}

// A layout takes it for its children only, so one that has nobody to give it to is not asked.
bool takesFocus(Node* node) {
  const Layout* layout = asLayout(node);
  return asFocusable(node) &&
         (!layout || (layout->isPassFocusToChild() && std::ranges::any_of(layout->getChildren(), takesFocus)));
}

bool isCandidate(Node* node) { return takesFocus(node) && !wasEntered(asFocusable(node)); }

bool hasFocusableChild(const Layout* layout) { return std::ranges::any_of(layout->getChildren(), asFocusable); }

// From the start again when there is none. Moves the place to where it found the widget.
Widget* widgetChildAtOrAfter(const Layout* layout, std::ptrdiff_t& place) {
  const Vector<Node*>& children = layout->getChildren();
  place = std::clamp<std::ptrdiff_t>(place, 0, children.size());
  for (std::ptrdiff_t i = 0; i < children.size(); ++i, ++place) {
    if (place >= children.size()) place = 0;
    if (auto* widget = dynamic_cast<Widget*>(children[place])) return widget;
  }
  return nullptr;
}

Widget* firstPlainWidget(const Layout* layout) {
  for (Node* child : layout->getChildren()) {
    const Layout* inner = asLayout(child);
    if (Widget* found = inner ? firstPlainWidget(inner) : dynamic_cast<Widget*>(child)) return found;
  }
  return nullptr;
}

// ---- Lines ----

bool isKnown(Direction direction) { return direction >= Direction::LEFT && direction <= Direction::DOWN; }
bool isForward(Direction direction) { return direction == Direction::RIGHT || direction == Direction::DOWN; }

bool isLine(const Layout* layout) {
  return layout->getLayoutType() == Layout::Type::HORIZONTAL || layout->getLayoutType() == Layout::Type::VERTICAL;
}

bool runsAlong(const Layout* line, Direction direction) {
  return (line->getLayoutType() == Layout::Type::HORIZONTAL) == (direction <= Direction::RIGHT);
}

// Whether no layout above has anything in this direction.
bool isAtContainerEdge(Widget* widget, Direction direction) {
  Layout* above = asLayout(widget->getParent());
  if (!above) return true;
  if (!isLine(above)) return false;
  const Vector<Node*>& children = above->getChildren();
  // The inner container of a scroll view is none of them: it fills the view.
  if (runsAlong(above, direction) && children.contains(widget) &&
      widget != (isForward(direction) ? children.back() : children.front()))
    return false;
  return isAtContainerEdge(above, direction);
}

bool ancestorLoopsFocus(Widget* widget, Direction direction) {
  for (Layout* above = asLayout(widget->getParent()); above; above = asLayout(above->getParent())) {
    if (!above->isLoopFocus()) continue;
    if (!isLine(above)) return false;
    if (runsAlong(above, direction)) return true;
  }
  return false;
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
  const Layout* layout = asLayout(widget);
  const Size size = layout ? accumulatedChildSize(layout) : widget->getContentSize();
  return widget->convertToWorldSpace({size.width / 2, size.height / 2});
}

// Less is better: the distance for the nearest, its negative for the farthest. A layout is as good as its best widget.
float focusCost(Widget* widget, const Vec2& from, bool nearest) {
  const Layout* layout = asLayout(widget);
  if (!layout) return (worldCentreOf(widget) - from).length() * (nearest ? 1 : -1);
  float best = std::numeric_limits<float>::max();
  for (Node* child : layout->getChildren())
    if (Widget* inner = asLayout(child) ? asLayout(child) : asFocusable(child))
      best = std::min(best, std::trunc(focusCost(inner, from, nearest)));
  return best;
}

int bestFocusChildIndex(const Layout* layout, Direction direction, Widget* base, bool nearest) {
  const bool measures = base && base != layout;
  if (measures && !isKnown(direction)) return 0;
  const Vec2 from = measures ? worldCentreOf(base) : Vec2();
  const Vector<Node*>& children = layout->getChildren();
  float best = std::numeric_limits<float>::infinity();
  int result = 0;
  for (int i = 0; i < children.size(); ++i) {
    if (!isCandidate(children[i])) continue;
    const float cost = measures ? focusCost(asFocusable(children[i]), from, nearest) : 0;
    if (cost >= best) continue;
    best = cost;
    result = i;
  }
  return result;
}

}  // namespace

Widget* Layout::findNextFocusedWidget(FocusDirection direction, Widget* current) {
  const bool handsOn = std::exchange(focusPassing, false) || isFocused();
  auto same = [&](const Question& asked) {
    return asked.layout == this && asked.current == current && asked.handsOn == handsOn;
  };
  if (std::ranges::any_of(questions, same)) return focusThatStays(current);
  const bool first = questions.empty();
  questions.push_back({this, current, handsOn});
  const WeakPtr<Widget> found = answerFocus(direction, current, handsOn);
  if (first) std::exchange(questions, {});  // may end the widgets that a handler has removed
  return found;
}

Widget* Layout::answerFocus(FocusDirection direction, Widget* current, bool handsOn) {
  Layout* container = focusContainer();
  if (!container) return handsOn ? handFocusOn(direction, current) : searchFocus(direction, current);
  if (!isLine(container)) return Widget::findNextFocusedWidget(direction, current);
  if (current == container) return Widget::findNextFocusedWidget(direction, this);  // on its way out
  return handsOn ? container->enterWithFocus(direction, current) : container->findNextFocusedWidget(direction, current);
}

Widget* Layout::searchFocus(FocusDirection direction, Widget* current) {
  if (!current || !(current->isFocused() || asLayout(current)) || !isLine(this) || !isKnown(direction)) return current;
  if (runsAlong(this, direction)) return stepFocus(direction, current);
  if (isAtContainerEdge(this, direction) && !ancestorLoopsFocus(current, direction)) return current;
  return Widget::findNextFocusedWidget(direction, this);
}

// To the next or the previous child that takes the focus.
Widget* Layout::stepFocus(FocusDirection direction, Widget* current) {
  const Vector<Node*>& all = getChildren();
  Widget* from = current;
  std::ptrdiff_t place = all.getIndex(from);
  for (std::ptrdiff_t steps = 0; steps <= all.size(); ++steps) {
    place += isForward(direction) ? 1 : -1;
    if (place < 0 || place >= all.size()) {
      const bool ends = loopFocus ? !hasFocusableChild(this)
                                  : isAtContainerEdge(from, direction) && !ancestorLoopsFocus(this, direction);
      if (ends) return asLayout(from) ? from : getCurrentFocusedWidget();
      if (!loopFocus) return Widget::findNextFocusedWidget(direction, this);
      place = isForward(direction) ? 0 : all.size() - 1;
    }
    Widget* candidate = widgetChildAtOrAfter(this, place);
    if (!candidate) break;
    if (candidate->isFocusEnabled()) return giveFocusTo(candidate, direction, from);
    from = candidate;
  }
  return current;
}

Widget* Layout::handFocusOn(FocusDirection direction, Widget* current) {
  Widget* found = passFocusToChild ? passFocusIntoChildren(direction, current) : this;
  Layout* above = asLayout(parent);
  return asLayout(found) && above ? above->enterWithFocus(direction, this) : found;
}

Widget* Layout::passFocusIntoChildren(FocusDirection direction, Widget* current) {
  if (!hasFocusableChild(this)) return this;
  if (std::ranges::none_of(getChildren(), isCandidate)) return focusThatStays(current);
  Widget* base = getCurrentFocusedWidget();
  chooseChildSearchRule(direction, base);
  const auto choose = passFocusCallback;
  std::ptrdiff_t place = choose ? choose(direction, base) : 0;
  return giveFocusTo(widgetChildAtOrAfter(this, place), direction, current);
}

Widget* Layout::giveFocusTo(Widget* target, FocusDirection direction, Widget* current) {
  if (Layout* layout = asLayout(target)) return layout->enterWithFocus(direction, layout);
  const WeakPtr<Widget> watched = target;
  auto suspended = std::exchange(questions, {});  // a handler may start a search of its own
  dispatchFocusEvent(current, target);
  questions = std::move(suspended);
  return watched;
}

Widget* Layout::enterWithFocus(FocusDirection direction, Widget* current) {
  focusPassing = true;
  return findNextFocusedWidget(direction, current);
}

// The nearest if the layout lies ahead; else the focus has gone round, and comes in from the far side.
void Layout::chooseChildSearchRule(FocusDirection direction, Widget* base) {
  Widget* first = firstPlainWidget(this);
  if (!base || !first || !isKnown(direction)) return;
  const Vec2 from = worldCentreOf(base), to = worldCentreOf(first);
  const bool ahead[] = {to.x < from.x, from.x <= to.x, from.y < to.y, to.y < from.y};  // by direction
  useChildSearchRule(ahead[int(direction)]);
}

void Layout::useChildSearchRule(bool nearest) {
  passFocusCallback = [this, nearest](FocusDirection direction, Widget* base) {
    return bestFocusChildIndex(this, direction, base, nearest);
  };
}

}  // namespace engine::ui
