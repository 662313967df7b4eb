// The focus moved from one widget to another; either may be null.
#pragma once
#include "engine/events/Event.h"

namespace engine {

namespace ui {
class Widget;
}

class EventFocus : public Event {
 public:
  EventFocus(ui::Widget* widgetLoseFocus, ui::Widget* widgetGetFocus)
      : Event(Type::FOCUS), widgetGetFocus(widgetGetFocus), widgetLoseFocus(widgetLoseFocus) {}

  ui::Widget* const widgetGetFocus;
  ui::Widget* const widgetLoseFocus;
};

}  // namespace engine
