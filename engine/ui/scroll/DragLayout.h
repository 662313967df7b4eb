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
  bool hasTaken(Touch*) const override { return false; }  // its widgets hear that they have lost the touch
  void onEnter() override;                                // schedules update

 protected:
  bool wasFlyingUnder(Touch* touch) const override;
  virtual float flightSpeed() const = 0;  // points a second, while no finger moves it
  virtual void handlePress(Touch*) {}
  virtual void handleMove(Touch* touch) = 0;
  virtual void handleRelease(Touch* touch) = 0;
  virtual float dragDistance(const Vec2& way) const { return way.length(); }

 private:
  bool isFlying() const;
  void press(Touch* touch);
  void endOwnTouch(Touch* touch);

  // A child that does not swallow its touch shares it with the view, which must not follow it twice.
  bool interceptingTouch = false;
  WeakPtr<Touch> childTouch;
  WeakPtr<Touch> stoppingTouch;  // came down while it was flying
};

}  // namespace engine::ui
