// Texts in several fonts and colours, pictures and other nodes, one after another. At first they stand on one line.
// After ignoreContentAdaptWithSize(false) they wrap at the widget's width, from its top down. A text is cut where it
// would end if all its characters were equally wide, in the middle of a word too: for prose, use Text.
#pragma once
#include "engine/ui/Widget.h"
#include "engine/ui/text/RichElement.h"

namespace engine::ui {

class RichText : public Widget {
 public:
  static RichText* create();
  std::string getDescription() const override { return "RichText"; }

  // ---- Elements: null, and an index out of range, do nothing ----
  void insertElement(RichElement* element, int index);
  void pushBackElement(RichElement* element) { insertElement(element, int(richElements.size())); }
  void removeElement(int index);
  void removeElement(RichElement* element);

  // ---- Lines: made anew when the elements change or wrapping is switched, not for another size or space ----
  void setVerticalSpace(float space) { verticalSpace = space; }  // above each wrapped line
  void formatText();                                             // now, else the next drawing does; it sets the size

  // ---- Widget ----
  void ignoreContentAdaptWithSize(bool ignore) override;
  Size getVirtualRendererSize() const override { return rendererContainer->getContentSize(); }

 protected:
  void createRenderers() override;
  void adaptRenderers() override { formatText(); }
  const std::type_info& restingType() const override { return typeid(RichText); }
  Widget* createCloneInstance() override { return create(); }
  void copyOwnProperties(Widget* model) override;  // of custom nodes only those that are widgets

 private:
  void formatLater();
  void arrangeLines(const std::vector<Vector<Node*>>& lines);

  std::vector<RefPtr<RichElement>> richElements;
  RefPtr<Node> rendererContainer;
  float verticalSpace = 0;
  bool formatTextDirty = true;
  bool beingCopied = false;  // a custom node may lead back to it
};

}  // namespace engine::ui
