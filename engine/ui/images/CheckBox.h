// A box that a tap selects and unselects. It shows a background, and a cross while it is selected; the background has
// pictures for the pressed and the disabled look, the cross for the disabled one. A look without a picture is empty.
#pragma once
#include "engine/ui/images/ImageSlot.h"

namespace engine::ui {

class CheckBox : public Widget {
 public:
  enum class EventType { SELECTED, UNSELECTED };
  using EventCallback = std::function<void(Ref* sender, EventType)>;

  static CheckBox* create();
  static CheckBox* create(const std::string& backGround, const std::string& backGroundSelected,
                          const std::string& cross, const std::string& backGroundDisabled,
                          const std::string& crossDisabled, TextureResType kind = TextureResType::LOCAL);
  static Ref* createInstance() { return create(); }
  CheckBox();
  virtual bool initWithImages(const std::string& backGround, const std::string& backGroundSelected,
                              const std::string& cross, const std::string& backGroundDisabled,
                              const std::string& crossDisabled, TextureResType kind);
  std::string getDescription() const override { return "CheckBox"; }

  // ---- Pictures: the background gives the box its size. The "selected" one shows while the finger is down ----
  void loadTextures(const std::string& backGround, const std::string& backGroundSelected, const std::string& cross,
                    const std::string& backGroundDisabled, const std::string& crossDisabled,
                    TextureResType kind = TextureResType::LOCAL);
  void loadTextureBackGround(const std::string& name, TextureResType kind = TextureResType::LOCAL);
  void loadTextureBackGroundSelected(const std::string& name, TextureResType kind = TextureResType::LOCAL);
  void loadTextureFrontCross(const std::string& name, TextureResType kind = TextureResType::LOCAL);
  void loadTextureBackGroundDisabled(const std::string& name, TextureResType kind = TextureResType::LOCAL);
  void loadTextureFrontCrossDisabled(const std::string& name, TextureResType kind = TextureResType::LOCAL);

  // ---- State ----
  void setSelected(bool selected);  // sends no event
  bool isSelected() const { return selected; }
  void addEventListener(const EventCallback& callback) { eventCallback = callback; }  // after touch and click

  // ---- Widget ----
  Node* getVirtualRenderer() override { return images[BACK].getRenderer(); }
  Size getVirtualRendererSize() const override { return images[BACK].getRenderer()->getContentSize(); }

 protected:
  void createRenderers() override;
  void showNormalState() override { showLook(BACK); }
  void showPressedState() override { showLook(BACK_PRESSED); }
  void showDisabledState() override { showLook(BACK_DISABLED); }
  void onContentSizeChanged() override;
  void adaptRenderers() override;
  const std::type_info& restingType() const override { return typeid(CheckBox); }
  void sendTouchEndedEvent() override;
  Widget* createCloneInstance() override { return create(); }
  void copyOwnProperties(Widget* model) override;

 private:
  enum Picture { BACK, BACK_PRESSED, CROSS, BACK_DISABLED, CROSS_DISABLED };  // in drawing order

  void load(Picture picture, const std::string& name, TextureResType kind);
  void showLook(Picture background);

  std::array<ImageSlot, 5> images;
  Picture shownBackground = BACK;
  bool selected = false;
  EventCallback eventCallback;
};

}  // namespace engine::ui
