// The whole engine with scripts, and short ways to build a screen of widgets, to drag on it and to note its events.
#pragma once
#include "engine/director/Director.h"
#include "engine/scene/core/Scene.h"
#include "engine/ui/layout/Layout.h"
#include "tests/support/ScriptTest.h"

class ScreenTest : public ScriptTest {
 protected:
  ScreenTest() { director->setProjection(engine::Director::Projection::_2D); }  // touches are true to the point

  // With its lower left corner at the rectangle's origin; a child of `parent` unless that is null.
  template <class T = engine::ui::Widget>
  static T* add(engine::Node* parent, const engine::Rect& rect) {
    T* widget = T::create();
    widget->ignoreContentAdaptWithSize(false);
    widget->setAnchorPoint({0, 0});
    widget->setPosition(rect.origin);
    widget->setContentSize(rect.size);
    if (parent) parent->addChild(widget);
    return widget;
  }

  static engine::ui::Layout* panel(engine::Node* parent, const engine::Rect& rect, const engine::Color3B& color) {
    auto* layout = add<engine::ui::Layout>(parent, rect);
    layout->setBackGroundColorType(engine::ui::Layout::BackGroundColorType::SOLID);
    layout->setBackGroundColor(color);
    return layout;
  }

  // A callback that notes each event as this letter and its number.
  auto notes(const std::string& letter) {
    return [this, letter](engine::Ref*, auto type) { note(letter + std::to_string(int(type))); };
  }
  void note(const std::string& event) { events += (events.empty() ? "" : " ") + event; }
  std::string takeEvents() { return std::exchange(events, ""); }

  // Its phases are noted as t0 to t3.
  engine::ui::Widget* listen(engine::ui::Widget* widget) {
    widget->setTouchEnabled(true);
    widget->addTouchEventListener(notes("t"));
    widget->addClickEventListener([this](engine::Ref*) { note("click"); });
    return widget;
  }

  void drag(const engine::Vec2& from, const engine::Vec2& way, double seconds = 0) {
    touchBegan(from.x, from.y);
    if (seconds) frame(seconds);
    touchMoved(from.x + way.x, from.y + way.y);
    touchEnded(from.x + way.x, from.y + way.y);
  }

 private:
  std::string events;
};

inline testing::AssertionResult isAt(const engine::Vec2& expected, const engine::Node* node) {
  const engine::Vec2& actual = node->getPosition();
  if ((actual - expected).length() < 0.01f) return testing::AssertionSuccess();
  return testing::AssertionFailure() << "it is at " << actual.x << ", " << actual.y << ", not at " << expected.x << ", "
                                     << expected.y;
}
