// A number between two ends, chosen by dragging a thumb along a track. The track's width is the range, and a bar fills
// it up to the thumb. Every setValue sends VALUE_CHANGED, also one that changes nothing.
#pragma once
#include "engine/extensions/Control.h"
#include "engine/scene/sprite/Sprite.h"

namespace engine::extension {

class ControlSlider : public Control {
 public:
  // Needs all its sprites; null when a file is missing.
  // Without a selected thumb a darker copy of the thumb is dragged.
  static ControlSlider* create(const std::string& backgroundFile, const std::string& progressFile,
                               const std::string& thumbFile);
  static ControlSlider* create(const std::string& backgroundFile, const std::string& progressFile,
                               const std::string& thumbFile, const std::string& selectedThumbFile);
  static ControlSlider* create(Sprite* background, Sprite* progress, Sprite* thumb);
  static ControlSlider* create(Sprite* background, Sprite* progress, Sprite* thumb, Sprite* selectedThumb);
  virtual bool initWithSprites(Sprite* background, Sprite* progress, Sprite* thumb);
  virtual bool initWithSprites(Sprite* background, Sprite* progress, Sprite* thumb, Sprite* selectedThumb);

  // ---- Value: from 0 to 1 at first. An end that passes the other one takes it along, 1 away ----
  virtual void setValue(float number);
  virtual float getValue() const { return value; }
  virtual void setMinimumValue(float number);  // and the allowed one
  virtual float getMinimumValue() const { return minimumValue; }
  virtual void setMaximumValue(float number);
  virtual float getMaximumValue() const { return maximumValue; }
  // These limit only what a finger can choose.
  virtual void setMinimumAllowedValue(float number) { minimumAllowedValue = number; }
  virtual float getMinimumAllowedValue() const { return minimumAllowedValue; }
  virtual void setMaximumAllowedValue(float number) { maximumAllowedValue = number; }
  virtual float getMaximumAllowedValue() const { return maximumAllowedValue; }

  // ---- Parts. A setter stores the sprite without adding it, and refuses null ----
  virtual void setThumbSprite(Sprite* sprite) { replace(thumbSprite, sprite); }
  virtual Sprite* getThumbSprite() const { return thumbSprite; }
  virtual void setSelectedThumbSprite(Sprite* sprite) { replace(selectedThumbSprite, sprite); }
  virtual Sprite* getSelectedThumbSprite() const { return selectedThumbSprite; }
  virtual void setProgressSprite(Sprite* sprite) { replace(progressSprite, sprite); }
  virtual Sprite* getProgressSprite() const { return progressSprite; }
  virtual void setBackgroundSprite(Sprite* sprite) { replace(backgroundSprite, sprite); }
  virtual Sprite* getBackgroundSprite() const { return backgroundSprite; }
  void setEnabled(bool flag) override;
  void needsLayout() override;

  // ---- Touches ----
  Vec2 locationFromTouch(Touch* touch) const;       // in the slider, and not beyond the ends of the track
  bool isTouchInside(Touch* touch) const override;  // also on a thumb that stands out at an end

  using Node::visit;
  void visit(Renderer* renderer, const Mat4& parentTransform, unsigned parentFlags) override;

 protected:
  bool claims(Touch* touch) const override { return isTouchInside(touch); }
  void hold() override { showDragged(true); }
  void beginTracking(Touch* touch) override { continueTracking(touch); }
  void continueTracking(Touch* touch) override;
  void endTracking(Touch* touch) override;
  void letGo() override { showDragged(false); }

 private:
  float trackLength() const { return backgroundSprite->getContentSize().width; }
  float valueAt(float x) const;
  void showDragged(bool dragged);

  float value = 0;
  float minimumValue = 0, maximumValue = 1;
  float minimumAllowedValue = 0, maximumAllowedValue = 1;
  RefPtr<Sprite> thumbSprite, selectedThumbSprite, progressSprite, backgroundSprite;
};

}  // namespace engine::extension
