// A bar that is filled to a percent, from the left or from the right: its picture is cut off there, or stretched that
// far. It takes no touches and has no background; put an ImageView behind it.
#pragma once
#include "engine/ui/images/ImageSlot.h"
#include "engine/ui/images/StretchableWidget.h"

namespace engine::ui {

class LoadingBar : public StretchableWidget {
 public:
  enum class Direction { LEFT, RIGHT };  // where the bar begins

  static LoadingBar* create();
  static LoadingBar* create(const std::string& file, float percent = 0);
  static Ref* createInstance() { return create(); }
  std::string getDescription() const override { return "LoadingBar"; }

  // ---- Picture ----
  void loadTexture(const std::string& name, TextureResType kind = TextureResType::LOCAL);
  void setCapInsets(const Rect& insets) { bar.setCapInsets(insets); }
  const Rect& getCapInsets() const { return bar.getCapInsets(); }

  // ---- Value ----
  void setPercent(float percent);
  float getPercent() const { return percent; }
  void setDirection(Direction direction);  // from the right, a picture that is not stretched is mirrored
  Direction getDirection() const { return direction; }

  // ---- Widget ----
  Node* getVirtualRenderer() override { return bar.getRenderer(); }
  Size getVirtualRendererSize() const override { return bar.getSize(); }

 protected:
  void switchStretching() override { bar.setStretching(scale9Enabled); }
  void createRenderers() override { addProtectedChild(bar.createScale9Sprite(), -1, -1); }
  void onContentSizeChanged() override;
  void adaptRenderers() override;
  const std::type_info& restingType() const override { return typeid(LoadingBar); }
  Widget* createCloneInstance() override { return create(); }
  void copyOwnProperties(Widget* model) override;

 private:
  void placeBar();

  ImageSlot bar;
  Direction direction = Direction::LEFT;
  float percent = 100;
};

}  // namespace engine::ui
