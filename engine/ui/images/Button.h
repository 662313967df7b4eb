// A push button: a picture for each of the three looks, and a title on top.
//   auto* button = Button::create("ok.png");
//   button->addClickEventListener([](Ref*) { … });
// Without a pressed picture it grows while pressed, or turns grey when it stretches.
#pragma once
#include "engine/ui/images/ImageSlot.h"
#include "engine/ui/images/StretchableWidget.h"
#include "engine/ui/text/WidgetFont.h"

namespace engine::ui {

class Button : public StretchableWidget {
 public:
  static Button* create();
  static Button* create(const std::string& normalImage, const std::string& pressedImage = "",
                        const std::string& disabledImage = "", TextureResType kind = TextureResType::LOCAL);
  static Ref* createInstance() { return create(); }
  Button();
  ~Button() override;
  virtual bool initWithImages(const std::string& normalImage, const std::string& pressedImage,
                              const std::string& disabledImage, TextureResType kind);
  std::string getDescription() const override { return "Button"; }

  // ---- Pictures: the normal one gives the button its size ----
  void loadTextures(const std::string& normalImage, const std::string& pressedImage, const std::string& disabledImage,
                    TextureResType kind = TextureResType::LOCAL);
  void loadTextureNormal(const std::string& name, TextureResType kind = TextureResType::LOCAL);
  void loadTexturePressed(const std::string& name, TextureResType kind = TextureResType::LOCAL);
  void loadTextureDisabled(const std::string& name, TextureResType kind = TextureResType::LOCAL);

  // ---- Stretching: insets that are larger than the loaded picture become 0 ----
  void setScale9Enabled(bool enabled) override;
  void setCapInsets(const Rect& insets);
  void setCapInsetsNormalRenderer(const Rect& insets);
  const Rect& getCapInsetsNormalRenderer() const { return normal.getCapInsets(); }
  void setCapInsetsPressedRenderer(const Rect& insets);
  const Rect& getCapInsetsPressedRenderer() const { return pressed.getCapInsets(); }
  void setCapInsetsDisabledRenderer(const Rect& insets);
  const Rect& getCapInsetsDisabledRenderer() const { return disabled.getCapInsets(); }

  // ---- Pressing ----
  void setPressedActionEnabled(bool value) { pressedActionEnabled = value; }  // the pressed picture zooms in and out
  void setZoomScale(float value) { zoomScale = value; }                       // is added to the scale
  float getZoomScale() const { return zoomScale; }

  // ---- Title ----
  void setTitleText(const std::string& text);
  const std::string& getTitleText() const;
  void setTitleColor(const Color3B& color);
  const Color3B& getTitleColor() const;
  void setTitleFontSize(float size);
  float getTitleFontSize() const { return float(font.getSize()); }
  void setTitleFontName(const std::string& name);
  const std::string& getTitleFontName() const { return font.getName(); }
  Label* getTitleRenderer() const { return titleRenderer; }

  // ---- Widget ----
  void ignoreContentAdaptWithSize(bool ignore) override;
  Node* getVirtualRenderer() override;  // of the present look
  Size getVirtualRendererSize() const override;

 protected:
  virtual Size getUnifiedSize() const;  // holds both the title and the normal picture
  void switchStretching() override;
  void createRenderers() override;
  void showNormalState() override;
  void showPressedState() override;
  void showDisabledState() override;
  void onContentSizeChanged() override;
  void adaptRenderers() override;
  const std::type_info& restingType() const override { return typeid(Button); }
  Widget* createCloneInstance() override { return create(); }
  void copyOwnProperties(Widget* model) override;

 private:
  std::array<ImageSlot*, 3> images() { return {&normal, &pressed, &disabled}; }
  void refreshContentSize();
  void showOnly(const ImageSlot& image);
  void showPress(bool down);

  ImageSlot normal, pressed, disabled;
  RefPtr<Label> titleRenderer;
  WidgetFont font;
  float zoomScale = 0.1f;
  bool pressedActionEnabled = false;
};

}  // namespace engine::ui
