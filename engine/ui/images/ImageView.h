// A picture as a widget, for layouts and lists. It keeps its size, or is scaled or stretched to the widget's.
// It takes no touches until setTouchEnabled. For pictures of the game itself Sprite is lighter.
#pragma once
#include "engine/ui/images/ImageSlot.h"
#include "engine/ui/images/StretchableWidget.h"

namespace engine::ui {

class ImageView : public StretchableWidget {
 public:
  static ImageView* create();
  static ImageView* create(const std::string& name, TextureResType kind = TextureResType::LOCAL);
  static Ref* createInstance() { return create(); }
  virtual bool initWithImage(const std::string& name, TextureResType kind);
  std::string getDescription() const override { return "ImageView"; }

  // ---- Picture ----
  void loadTexture(const std::string& name, TextureResType kind = TextureResType::LOCAL);
  void setTextureRect(const Rect& rect);  // shows only that, in the middle; not while it stretches
  void setCapInsets(const Rect& insets) { image.setCapInsets(insets); }
  const Rect& getCapInsets() const { return image.getCapInsets(); }

  // ---- Widget ----
  Node* getVirtualRenderer() override { return image.getRenderer(); }
  Size getVirtualRendererSize() const override { return image.getSize(); }

 protected:
  void switchStretching() override { image.setStretching(scale9Enabled); }
  void createRenderers() override { addProtectedChild(image.createScale9Sprite(), -1, -1); }
  void onContentSizeChanged() override;
  void adaptRenderers() override { image.fit(contentSize, ignoreSize); }
  const std::type_info& restingType() const override { return typeid(ImageView); }
  Widget* createCloneInstance() override { return create(); }
  void copyOwnProperties(Widget* model) override;

 private:
  ImageSlot image;
};

}  // namespace engine::ui
