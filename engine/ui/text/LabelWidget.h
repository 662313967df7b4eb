// What the text widgets and the text field share: one label draws them, gives them their size while they ignore their
// own, and is fitted once before the next drawing however often it has changed. Scripts don't see this class.
#pragma once
#include "engine/ui/Widget.h"

namespace engine {
class Label;
}

namespace engine::ui {

class LabelWidget : public Widget {
 public:
  LabelWidget();
  ~LabelWidget() override;

  int getStringLength() const;  // of what shows, in UTF-16 units
  Node* getVirtualRenderer() override;
  Size getVirtualRendererSize() const override;

 protected:
  virtual Label* createLabel();
  virtual void fitLabel();  // scales it to the widget's size
  void labelChanged() { adaptContentSizeToRenderer(getVirtualRendererSize()); }
  void createRenderers() override;
  void onContentSizeChanged() override;
  void adaptRenderers() override;

  RefPtr<Label> labelRenderer;

 private:
  bool labelRendererAdaptDirty = true;
};

}  // namespace engine::ui
