// The square of a ControlColourPicker, in which a dragger chooses saturation (full at the left) and brightness (full at
// the top). Its pictures are frames of the picker's sheet and children of another node, the target.
#pragma once
#include "engine/extensions/Control.h"
#include "engine/extensions/ControlHelper.h"
#include "engine/scene/sprite/Sprite.h"

namespace engine::extension {

class ControlSaturationBrightnessPicker : public Control {
 public:
  // `position` is the lower left corner of its pictures in the target. Null while the sheet is not loaded.
  static ControlSaturationBrightnessPicker* create(Node* target, const Vec2& position);
  virtual bool initWithTargetAndPos(Node* target, const Vec2& position);

  // ---- From 0 to 1: only a finger sends VALUE_CHANGED ----
  virtual float getSaturation() const { return saturation; }
  virtual float getBrightness() const { return brightness; }
  virtual void tintBackgroundForHue(const ControlHsv& hsv);
  virtual void moveDraggerToHsv(const ControlHsv& hsv);

  // ---- Parts ----
  virtual Sprite* getBackground() const { return background; }
  virtual Sprite* getOverlay() const { return overlay; }
  virtual Sprite* getShadow() const { return shadow; }
  virtual Sprite* getSlider() const { return slider; }
  virtual const Vec2& getStartPos() const { return startPosition; }
  void setEnabled(bool flag) override;

 protected:
  bool claims(Touch* touch) const override;  // within the circle that fits into its pictures
  void beginTracking(Touch* touch) override { continueTracking(touch); }
  void continueTracking(Touch* touch) override;

 private:
  Vec2 centre() const;
  float radius() const;
  void placeSlider(Vec2 point);

  float saturation = 0, brightness = 0;
  RefPtr<Sprite> background, overlay, shadow, slider;
  Vec2 startPosition;
  Vec2 boxCorner;  // of the square itself, which is half as wide as its pictures
  float boxSize = 0;
};

}  // namespace engine::extension
