// The ring of a ControlColourPicker, on which a marker chooses the hue: red at the left, then counter-clockwise.
// Its pictures are frames of the picker's sheet and children of another node, the target.
#pragma once
#include "engine/extensions/Control.h"
#include "engine/scene/sprite/Sprite.h"

namespace engine::extension {

class ControlHuePicker : public Control {
 public:
  // `position` is the ring's lower left corner in the target. Null while the sheet is not loaded.
  static ControlHuePicker* create(Node* target, const Vec2& position);
  virtual bool initWithTargetAndPos(Node* target, const Vec2& position);

  // ---- Hue: only a finger sends VALUE_CHANGED ----
  virtual void setHue(float degrees) { setHuePercentage(degrees / 360); }
  virtual float getHue() const { return huePercentage * 360; }
  virtual void setHuePercentage(float fraction);  // from 0 to 1
  virtual float getHuePercentage() const { return huePercentage; }

  // ---- Parts. A setter stores the sprite without adding it, and refuses null ----
  virtual void setBackground(Sprite* sprite) { replace(background, sprite); }
  virtual Sprite* getBackground() const { return background; }
  virtual void setSlider(Sprite* sprite) { replace(slider, sprite); }
  virtual Sprite* getSlider() const { return slider; }
  virtual const Vec2& getStartPos() const { return startPosition; }
  void setEnabled(bool flag) override;

 protected:
  bool claims(Touch* touch) const override;
  void beginTracking(Touch* touch) override { continueTracking(touch); }
  void continueTracking(Touch* touch) override;

 private:
  Vec2 centre() const;

  float huePercentage = 0;
  RefPtr<Sprite> background, slider;
  Vec2 startPosition;
};

}  // namespace engine::extension
