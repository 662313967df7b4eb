// A knob: one turn clockwise goes through its whole range, and an arc shows how far it is. Its position is its centre.
// Every setValue sends VALUE_CHANGED, also one that changes nothing.
#pragma once
#include "engine/extensions/Control.h"
#include "engine/scene/layer/ProgressTimer.h"
#include "engine/scene/sprite/Sprite.h"

namespace engine::extension {

class ControlPotentiometer : public Control {
 public:
  // Null when a file is missing.
  static ControlPotentiometer* create(const std::string& trackFile, const std::string& progressFile,
                                      const std::string& thumbFile);
  bool initWithTrackSprite_ProgressTimer_ThumbSprite(Sprite* track, ProgressTimer* progress, Sprite* thumb);

  // ---- Value: from 0 to 1 at first. An end that passes the other one takes it along, 1 away ----
  void setValue(float number);
  float getValue() const { return value; }
  void setMinimumValue(float number);  // the value jumps to the maximum
  float getMinimumValue() const { return minimumValue; }
  void setMaximumValue(float number);  // the value jumps to the minimum
  float getMaximumValue() const { return maximumValue; }

  // ---- Parts. A setter stores the node without adding it, and refuses null ----
  virtual void setThumbSprite(Sprite* sprite) { replace(thumbSprite, sprite); }
  virtual Sprite* getThumbSprite() const { return thumbSprite; }
  virtual void setProgressTimer(ProgressTimer* timer) { replace(progressTimer, timer); }
  virtual ProgressTimer* getProgressTimer() const { return progressTimer; }
  void setEnabled(bool flag) override;

  // ---- Turning; locations are in the knob ----
  virtual void setPreviousLocation(const Vec2& location) { previousLocation = location; }
  virtual const Vec2& getPreviousLocation() const { return previousLocation; }
  bool isTouchInside(Touch* touch) const override;  // its circle
  void potentiometerBegan(const Vec2& location);
  void potentiometerMoved(const Vec2& location);
  void potentiometerEnded(const Vec2& location);
  static float distanceBetweenPointAndPoint(const Vec2& a, const Vec2& b) { return (a - b).length(); }
  // Clockwise from the second line to the first, between -360 and 360.
  static float angleInDegreesBetweenLineFromPoint_toPoint_toLineFromPoint_toPoint(const Vec2& beginA, const Vec2& endA,
                                                                                  const Vec2& beginB, const Vec2& endB);

 protected:
  bool claims(Touch* touch) const override { return isTouchInside(touch); }
  void hold() override { potentiometerBegan(previousLocation); }
  void beginTracking(Touch* touch) override { previousLocation = getTouchLocation(touch); }
  void continueTracking(Touch* touch) override { potentiometerMoved(getTouchLocation(touch)); }
  void letGo() override { potentiometerEnded({}); }

 private:
  float value = 0;
  float minimumValue = 0, maximumValue = 1;
  RefPtr<Sprite> thumbSprite;
  RefPtr<ProgressTimer> progressTimer;
  Vec2 previousLocation;
};

}  // namespace engine::extension
