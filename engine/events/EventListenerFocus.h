// Hears of every move of the focus between widgets.
#pragma once
#include "engine/events/EventListener.h"

namespace engine {

namespace ui {
class Widget;
}

class EventListenerFocus : public EventListener {
 public:
  static inline const std::string LISTENER_ID = "__cc_focus_event";

  static EventListenerFocus* create();
  bool init();
  bool checkAvailable() const override { return bool(onFocusChanged); }
  EventListenerFocus* clone() const override;

  std::function<void(ui::Widget* loses, ui::Widget* gets)> onFocusChanged;
};

}  // namespace engine
