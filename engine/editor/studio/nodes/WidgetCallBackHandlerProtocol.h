// For the root node of a flat-buffer file, made by a game's own reader: the loader asks it for the callbacks that the
// file's widgets name. An empty answer means that it has none of that name.
#pragma once
#include <string>

#include "engine/ui/Widget.h"

namespace studio {

class WidgetCallBackHandlerProtocol {
 public:
  virtual ~WidgetCallBackHandlerProtocol() = default;

  virtual engine::ui::Widget::TouchCallback onLocateTouchCallback(const std::string& /*name*/) { return nullptr; }
  virtual engine::ui::Widget::ClickCallback onLocateClickCallback(const std::string& /*name*/) { return nullptr; }
  virtual engine::ui::Widget::EditorEventCallback onLocateEventCallback(const std::string& /*name*/) { return nullptr; }
};

}  // namespace studio
