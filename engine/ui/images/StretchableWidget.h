// What buttons, sliders, loading bars and image views share: their pictures are either scaled as a whole, or stretched
// in nine slices. A widget that stretches has the size it is given; switched back, it ignores that size if it did so
// before. Scripts don't see this class.
#pragma once
#include "engine/ui/Widget.h"

namespace engine::ui {

class StretchableWidget : public Widget {
 public:
  virtual void setScale9Enabled(bool enabled);
  bool isScale9Enabled() const { return scale9Enabled; }
  void ignoreContentAdaptWithSize(bool ignore) override;  // true is refused while it stretches

 protected:
  virtual void switchStretching() = 0;  // hands scale9Enabled on to the pictures
  void copyStretching(const StretchableWidget* model);

  bool scale9Enabled = false;

 private:
  bool prevIgnoreSize = true;
};

}  // namespace engine::ui
