// A panel with a ring for the hue around a square for saturation and brightness. What is chosen is the node's colour:
// getColor reads it, setColor shows another, and a finger sends VALUE_CHANGED. Its position is the panel's centre.
// The pictures ship with the engine (resources/extensions); a game's files of the same names come first.
#pragma once
#include "engine/extensions/ControlHuePicker.h"
#include "engine/extensions/ControlSaturationBrightnessPicker.h"

namespace engine::extension {

class ControlColourPicker : public Control {
 public:
  static ControlColourPicker* create();  // null when the sheet lacks a frame
  bool init() override;

  void setColor(const Color3B& color) override;
  void setEnabled(bool flag) override;

  // ---- Parts. A setter stores the node without adding it, and refuses null ----
  virtual void setcolourPicker(ControlSaturationBrightnessPicker* picker) { replace(square, picker); }
  virtual ControlSaturationBrightnessPicker* getcolourPicker() const { return square; }
  virtual void setHuePicker(ControlHuePicker* picker) { replace(huePicker, picker); }
  virtual ControlHuePicker* getHuePicker() const { return huePicker; }
  virtual void setBackground(Sprite* sprite) { replace(background, sprite); }
  virtual Sprite* getBackground() const { return background; }

  // ---- The actions of ring and square. Each expects that kind of sender ----
  void hueSliderValueChanged(Ref* sender, ControlEventBits event);
  void colourSliderValueChanged(Ref* sender, ControlEventBits event);

 private:
  void showHue();
  void tellColour();

  ControlHsv hsv;  // the hue is always a number of degrees: that of a grey is 0 until it is turned
  RefPtr<ControlSaturationBrightnessPicker> square;
  RefPtr<ControlHuePicker> huePicker;
  RefPtr<Sprite> background;
};

}  // namespace engine::extension
