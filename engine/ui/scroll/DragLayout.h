// What scroll views and page views share: a clipping layout whose content follows a finger. The finger may come down on
// the view itself or on a widget in it. Either loses the touch once it has moved more than 5 points, and at once when
// the content was flying.
#pragma once
#include "engine/ui/layout/Layout.h"

namespace engine::ui {

class DragLayout : public Layout, public TouchWindow {
 public:
  bool init() override;

  bool onTouchBegan(Touch* touch, Event* event) override;
  void onTouchMoved(Touch* touch, Event* event) override;
  void onTouchEnded(Touch* touch, Event* event) override;
  void letGo(Touch* touch, Event* event) override;
  void interceptTouchFromChild(TouchEventType type, Widget* sender, Touch* touch) override;  // and tells nobody above

  bool letsIn(const Vec2& worldPoint, const Node* node) const override;
  bool hasTaken(Touch* touch) const override;
  void onEnter() override;  // schedules update

 protected:
  bool wasFlyingUnder(Touch* touch) const override;
  virtual float flightSpeed() const = 0;  // points a second, while no finger moves it
  virtual void handlePress(Touch*) {}
  virtual void handleMove(Touch* touch) = 0;
  virtual void handleRelease(Touch* touch) = 0;
  virtual float dragDistance(const Vec2& way) const { return way.length(); }
  virtual Vec2 alongDirection(const Vec2& way) const = 0;  // the part of it that moves the content

 private:
  bool isFlying() const;
  void press(Touch* touch);
  bool isNoTap(Touch* touch) const;
  void follow(Touch* touch);
  void endOwnTouch(Touch* touch);

  // A child that does not swallow its touch shares it with the view, which must not follow it twice.
  bool interceptingTouch = false;
  WeakPtr<Touch> childTouch;
  WeakPtr<Touch> stoppingTouch;  // came down while it was flying
  WeakPtr<Touch> draggingTouch;  // has moved the content, and is no tap on what is in it
};

}  // namespace engine::ui
