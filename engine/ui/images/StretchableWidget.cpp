#include "engine/ui/images/StretchableWidget.h"

namespace engine::ui {

void StretchableWidget::setScale9Enabled(bool enabled) {
  if (scale9Enabled == enabled) return;
  scale9Enabled = enabled;
  switchStretching();
  if (!enabled) return ignoreContentAdaptWithSize(prevIgnoreSize);
  const bool ignored = ignoreSize;
  ignoreContentAdaptWithSize(false);
  prevIgnoreSize = ignored;
}

void StretchableWidget::ignoreContentAdaptWithSize(bool ignore) {
  if (scale9Enabled && ignore) return;
  Widget::ignoreContentAdaptWithSize(ignore);
  prevIgnoreSize = ignore;
}

void StretchableWidget::copyStretching(const StretchableWidget* model) {
  setScale9Enabled(model->scale9Enabled);
  prevIgnoreSize = model->prevIgnoreSize;
}

}  // namespace engine::ui
