// Functions over trees of widgets: finding one, and applying the layout components of a node's children. Also the cut
// of a text by characters that text fields and rich texts share.
#pragma once
#include <cstddef>
#include <string>

namespace engine {
class Node;
}

namespace engine::ui {

class Widget;

class Helper {
 public:
  // ---- Finding: depth first, the root too; never below a node that is no widget ----
  static Widget* seekWidgetByTag(Widget* root, int tag);
  static Widget* seekWidgetByName(Widget* root, const std::string& name);
  static Widget* seekActionWidgetByActionTag(Widget* root, int actionTag);

  // `length` characters from number `start` on, or fewer at the end. Empty for a text that is no UTF-8.
  static std::string getSubStringOfUTF8String(const std::string& text, std::size_t start, std::size_t length);

  // ---- Layout components ----
  static void changeLayoutSystemActiveState(bool active);  // off: doLayout does nothing
  static void doLayout(Node* root);                        // its children, no deeper
};

}  // namespace engine::ui
