// The focus moved from one widget to another; either may be null.
#pragma once
#include "engine/events/Event.h"

namespace engine {

namespace ui {
class Widget;
}

class EventFocus : public Event {
 public:
  template <class Widget>  // ui::Widget, which is not known here
  EventFocus(Widget* widgetLoseFocus, Widget* widgetGetFocus)
      : Event(Type::FOCUS),
        widgetGetFocus(widgetGetFocus),
        widgetLoseFocus(widgetLoseFocus),
        held{widgetLoseFocus, widgetGetFocus} {}

  ui::Widget* const widgetGetFocus;
  ui::Widget* const widgetLoseFocus;

 private:
  RefPtr<Ref> held[2];
};

}  // namespace engine
