// Which widget has the focus, and the arrow keys that move it. Where to is the layouts' matter: layout/LayoutFocus.cpp.
#include "engine/director/Director.h"
#include "engine/events/EventDispatcher.h"
#include "engine/events/EventFocus.h"
#include "engine/events/EventListenerKeyboard.h"
#include "engine/ui/layout/Layout.h"

namespace engine::ui {

namespace {

Widget* focusedWidget = nullptr;  // cleared by its destructor

// It owns nothing: the dispatcher keeps the listener to the end of a key that switches navigation off.
class FocusNavigationController {
 public:
  void addKeyboardListener() {
    EventDispatcher* present = Director::getInstance()->getEventDispatcher();
    if (listener && dispatcher == present) return;
    removeKeyboardListener();  // the dispatcher may have been replaced
    dispatcher = present;
    listener = EventListenerKeyboard::create();
    listener->onKeyPressed = [this](EventKeyboard::KeyCode key, Event*) { onKeyPressed(key); };
    dispatcher->addEventListenerWithFixedPriority(listener, 1);
  }

  void removeKeyboardListener() {
    if (dispatcher) dispatcher->removeEventListener(listener);
    listener = nullptr;
  }

 private:
  void onKeyPressed(EventKeyboard::KeyCode key) {
    using enum EventKeyboard::KeyCode;
    const RefPtr<Widget> widget = focusedWidget;
    if (!widget || !widget->isRunning() || key < LEFT || key > DOWN) return;  // another scene may cover it
    widget->findNextFocusedWidget(Widget::FocusDirection(int(key) - int(LEFT)), widget);
  }

  WeakPtr<EventDispatcher> dispatcher;
  WeakPtr<EventListenerKeyboard> listener;
};

FocusNavigationController navigation;

}  // namespace

void Widget::setFocused(bool value) {
  focused = value;
  if (focused) focusedWidget = this;
}

void Widget::requestFocus() {
  if (this != focusedWidget) dispatchFocusEvent(focusedWidget, this);
}

Widget* Widget::getCurrentFocusedWidget() { return focusedWidget; }

Widget* Widget::findNextFocusedWidget(FocusDirection direction, Widget* current) {
  if (const auto choose = nextFocusCallback)
    if (const WeakPtr<Widget> chosen = choose(direction)) {
      dispatchFocusEvent(this, chosen);
      return chosen;
    }
  auto* currentLayout = dynamic_cast<Layout*>(current);
  if (!focused && !currentLayout) return current;
  if (auto* above = dynamic_cast<Layout*>(parent)) return above->findNextFocusedWidget(direction, current);
  return currentLayout && current != this ? currentLayout->findNextFocusedWidget(direction, current) : current;
}

void Widget::dispatchFocusEvent(Widget* losing, Widget* gaining) {
  if (losing && !losing->focused) losing = focusedWidget;
  if (losing == gaining) return;
  const RefPtr<Widget> both[] = {gaining, losing};
  for (Widget* widget : both)
    if (const auto callback = widget ? widget->focusChangedCallback : nullptr) callback(losing, gaining);
  const auto event = RefPtr<EventFocus>::adopt(new EventFocus(losing, gaining));
  Director::getInstance()->getEventDispatcher()->dispatchEvent(event);
}

void Widget::onFocusChangedDefault(Widget* losing, Widget* gaining) {
  if (losing) losing->focused = false;
  if (gaining) gaining->setFocused(true);
}

void Widget::enableDpadNavigation(bool enable) {
  enable ? navigation.addKeyboardListener() : navigation.removeKeyboardListener();
}

void Widget::dropFocus() {
  if (focusedWidget != this) return;
  focusedWidget = nullptr;
  navigation.removeKeyboardListener();
}

}  // namespace engine::ui
