#include "engine/ui/text/LabelWidget.h"

#include "engine/label/Label.h"
#include "engine/ui/fitting.h"

namespace engine::ui {

LabelWidget::LabelWidget() = default;

LabelWidget::~LabelWidget() = default;

int LabelWidget::getStringLength() const { return labelRenderer->getStringLength(); }
Node* LabelWidget::getVirtualRenderer() { return labelRenderer; }
Size LabelWidget::getVirtualRendererSize() const { return labelRenderer->getContentSize(); }

Label* LabelWidget::createLabel() { return Label::create(); }

void LabelWidget::fitLabel() { scaleToFit(labelRenderer, contentSize, ignoreSize); }

void LabelWidget::createRenderers() {
  labelRenderer = createLabel();
  addProtectedChild(labelRenderer, -1, -1);
}

void LabelWidget::onContentSizeChanged() {
  Widget::onContentSizeChanged();
  labelRendererAdaptDirty = true;
}

void LabelWidget::adaptRenderers() {
  if (std::exchange(labelRendererAdaptDirty, false)) fitLabel();
}

}  // namespace engine::ui
