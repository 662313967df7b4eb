// A ball on a horizontal bar, which the finger drags between 0 and 100 percent. A second picture fills the bar up to
// the ball. Only a touch that begins on the ball counts.
#pragma once
#include "engine/ui/images/ImageSlot.h"
#include "engine/ui/images/StretchableWidget.h"

namespace engine::ui {

class Slider : public StretchableWidget {
 public:
  enum class EventType { ON_PERCENTAGE_CHANGED };
  using EventCallback = std::function<void(Ref* sender, EventType)>;

  static Slider* create();
  static Ref* createInstance() { return create(); }
  Slider();
  std::string getDescription() const override { return "Slider"; }

  // ---- Pictures: the bar gives the slider its size ----
  void loadBarTexture(const std::string& name, TextureResType kind = TextureResType::LOCAL);
  void loadProgressBarTexture(const std::string& name, TextureResType kind = TextureResType::LOCAL);
  void loadSlidBallTextures(const std::string& normal, const std::string& pressed, const std::string& disabled,
                            TextureResType kind = TextureResType::LOCAL);
  void loadSlidBallTextureNormal(const std::string& name, TextureResType kind = TextureResType::LOCAL);
  void loadSlidBallTexturePressed(const std::string& name, TextureResType kind = TextureResType::LOCAL);
  void loadSlidBallTextureDisabled(const std::string& name, TextureResType kind = TextureResType::LOCAL);

  // ---- Stretching. Games call the last two by these names ----
  void setCapInsets(const Rect& insets);
  void setCapInsetsBarRenderer(const Rect& insets) { bar.setCapInsets(insets); }
  const Rect& getCapInsetsBarRenderer() const { return bar.getCapInsets(); }
  void setCapInsetProgressBarRebderer(const Rect& insets) { progressBar.setCapInsets(insets); }
  const Rect& getCapInsetsProgressBarRebderer() const { return progressBar.getCapInsets(); }

  // ---- Value ----
  void setPercent(int percent);  // sends no event
  int getPercent() const { return percent; }
  void addEventListener(const EventCallback& callback) { eventCallback = callback; }  // for each move, changed or not

  // ---- Widget ----
  bool hitTest(const Vec2& worldPoint) override;
  bool onTouchBegan(Touch* touch, Event* event) override;
  void onTouchMoved(Touch* touch, Event* event) override;  // tells neither the touch callback nor a list around it
  Node* getVirtualRenderer() override { return bar.getRenderer(); }
  Size getVirtualRendererSize() const override { return bar.getRenderer()->getContentSize(); }

 protected:
  void switchStretching() override;
  void createRenderers() override;
  void showNormalState() override { showBall(ballNormal); }
  void showPressedState() override { showBall(ballPressed); }
  void showDisabledState() override { showBall(ballDisabled); }
  void onContentSizeChanged() override;
  void adaptRenderers() override;
  const std::type_info& restingType() const override { return typeid(Slider); }
  Widget* createCloneInstance() override { return create(); }
  void copyOwnProperties(Widget* model) override;

 private:
  std::array<ImageSlot*, 3> balls() { return {&ballNormal, &ballPressed, &ballDisabled}; }
  void showBall(const ImageSlot& shown);
  void follow(const Vec2& worldPoint);

  ImageSlot bar, progressBar;
  ImageSlot ballNormal, ballPressed, ballDisabled;
  RefPtr<Node> ballRenderer;  // holds the three
  float barLength = 0;        // as of the last fit
  int percent = 0;
  EventCallback eventCallback;
};

}  // namespace engine::ui
