// The picture of a ControlSwitch: a strip of on part, thumb and off part that slides behind a mask. It is as large as
// the mask's whole texture, and takes no touches itself.
#pragma once
#include "engine/actions/ActionTween.h"
#include "engine/label/Label.h"
#include "engine/renderer/texture/Texture2D.h"
#include "engine/scene/sprite/Sprite.h"

namespace engine::extension {

class ControlSwitchSprite : public Sprite, public ActionTweenDelegate {
 public:
  // Null when a sprite is missing; the labels may be.
  static ControlSwitchSprite* create(Sprite* mask, Sprite* on, Sprite* off, Sprite* thumb, Label* onLabel,
                                     Label* offLabel);
  bool initWithMaskSprite(Sprite* mask, Sprite* on, Sprite* off, Sprite* thumb, Label* onLabel, Label* offLabel);

  // ---- How far the strip is moved: from the off position, below 0, to the on position ----
  virtual void setSliderXPosition(float x);
  float getSliderXPosition() const { return sliderXPosition; }
  virtual void setOnPosition(float x) { onPosition = x; }
  virtual float getOnPosition() const { return onPosition; }
  virtual void setOffPosition(float x) { offPosition = x; }
  virtual float getOffPosition() const { return offPosition; }
  void updateTweenAction(float value, const std::string&) override { setSliderXPosition(value); }
  void needsLayout();

  // ---- The strip takes over those of the switch, not its own: they are for the picture of the mask ----
  void updateDisplayedOpacity(std::uint8_t parentOpacity) override;
  void updateDisplayedColor(const Color3B& parentColor) override;

  // ---- Parts. A setter only stores, and expects an object unless it is for a label ----
  virtual void setMaskTexture(Texture2D* value) { maskTexture = value; }
  virtual Texture2D* getMaskTexture() const { return maskTexture; }
  virtual void setOnSprite(Sprite* sprite) { onSprite = sprite; }
  virtual Sprite* getOnSprite() const { return onSprite; }
  virtual void setOffSprite(Sprite* sprite) { offSprite = sprite; }
  virtual Sprite* getOffSprite() const { return offSprite; }
  virtual void setThumbSprite(Sprite* sprite) { thumbSprite = sprite; }
  virtual Sprite* getThumbSprite() const { return thumbSprite; }
  virtual void setOnLabel(Label* label) { onLabel = label; }
  virtual Label* getOnLabel() const { return onLabel; }
  virtual void setOffLabel(Label* label) { offLabel = label; }
  virtual Label* getOffLabel() const { return offLabel; }

  // ---- For a game that draws the mask with a program of its own ----
  virtual void setTextureLocation(unsigned location) { textureLocation = location; }
  virtual unsigned getTextureLocation() const { return textureLocation; }
  virtual void setMaskLocation(unsigned location) { maskLocation = location; }
  virtual unsigned getMaskLocation() const { return maskLocation; }

 private:
  float sliderXPosition = 0;
  float onPosition = 0, offPosition = 0;
  RefPtr<Texture2D> maskTexture;
  unsigned textureLocation = 0, maskLocation = 0;
  RefPtr<Sprite> onSprite, offSprite, thumbSprite, clipperStencil;
  RefPtr<Label> onLabel, offLabel;
};

}  // namespace engine::extension
