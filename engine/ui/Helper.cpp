/*
 * Searches widget trees by handing a test to one recursive template, cuts UTF-8 text by
 * characters, and applies the layout components of a node's children while a flag shared by the
 * whole program is on.
 */
#include "engine/ui/Helper.h"

#include <bit>

#include "engine/ui/Widget.h"
#include "engine/ui/layout/LayoutComponent.h"

namespace engine::ui {

namespace {

bool layoutSystemActive = true;

template <class Matches>
Widget* seek(Widget* root, const Matches& matches) {
  if (!root || matches(root)) return root;
  // The cast gives null for a child that is no widget, and the test for null above ends that
  // branch.
  for (Node* child : root->getChildren())
    if (Widget* found = seek(dynamic_cast<Widget*>(child), matches)) return found;
  return nullptr;
}

}  // namespace

Widget* Helper::seekWidgetByTag(Widget* root, int tag) {
  return seek(root, [tag](Widget* widget) { return widget->getTag() == tag; });
}

Widget* Helper::seekWidgetByName(Widget* root, const std::string& name) {
  return seek(root, [&name](Widget* widget) { return widget->getName() == name; });
}

Widget* Helper::seekActionWidgetByActionTag(Widget* root, int actionTag) {
  return seek(root, [actionTag](Widget* widget) { return widget->getActionTag() == actionTag; });
}

std::string Helper::getSubStringOfUTF8String(const std::string& text, std::size_t start, std::size_t length) {
  // Both begin at the end, so a start past the last character gives an empty text. In "aéb", start
  // 1 and length 1 give `from` 1 and `to` 3.
  std::size_t from = text.size(), to = text.size();
  for (std::size_t place = 0, number = 0; place < text.size(); ++number) {
    if (number == start) from = place;
    if (number >= start && number - start == length) to = place;  // start + length may overflow
    const int ones = std::countl_one(static_cast<unsigned char>(text[place]));
    // A lead byte has no leading ones or two to four.
    if (ones == 1 || ones > 4) return "";
    place += ones ? ones : 1;
  }
  return text.substr(from, to - from);
}

void Helper::changeLayoutSystemActiveState(bool active) { layoutSystemActive = active; }

void Helper::doLayout(Node* root) {
  if (!root || !layoutSystemActive) return;
  // A copy, so that apply() may change the node's children during the loop.
  const Vector<Node*> children = root->getChildren();
  for (Node* child : children)
    if (auto* component = dynamic_cast<LayoutComponent*>(child->getComponent(LayoutComponent::NAME)))
      component->apply();
}

}  // namespace engine::ui
