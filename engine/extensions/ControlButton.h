// A push button: a title on a nine-slice background, which grows around the title unless a size is preferred. Title,
// colour, label and background may differ by state; a state that has none shows that of the normal one.
// It sends the touch and drag events of Control, and swells a little while it is pressed.
#pragma once
#include <map>

#include "engine/extensions/Control.h"

namespace engine {
class SpriteFrame;
namespace ui {
class Scale9Sprite;
}
}  // namespace engine

namespace engine::extension {

class ControlButton : public Control {
 public:
  // Each needs the parts that it names. Null when the label is a node without a text.
  static ControlButton* create();
  static ControlButton* create(ui::Scale9Sprite* background);
  static ControlButton* create(Node* label, ui::Scale9Sprite* background);
  static ControlButton* create(const std::string& title, const std::string& fontName, float fontSize);
  ControlButton();
  ~ControlButton() override;
  bool init() override;
  virtual bool initWithBackground(ui::Scale9Sprite* background);
  virtual bool initWithLabelAndBackground(Node* label, ui::Scale9Sprite* background);
  virtual bool initWithTitleAndFont(const std::string& title, const std::string& fontName, float fontSize);

  // ---- By state. Null, and a file that can't be read, change nothing ----
  virtual void setTitleForState(const std::string& title, ControlStateKind kind);  // empty: the state has none
  virtual std::string getTitleForState(ControlStateKind kind) const;
  virtual void setTitleColorForState(const Color3B& color, ControlStateKind kind);
  virtual Color3B getTitleColorForState(ControlStateKind kind) const;
  virtual void setTitleLabelForState(Node* label, ControlStateKind kind);
  virtual Node* getTitleLabelForState(ControlStateKind kind) const;
  virtual void setTitleTTFForState(const std::string& fontName, ControlStateKind kind);  // a new label of 12 points
  virtual std::string getTitleTTFForState(ControlStateKind kind) const;
  virtual void setTitleTTFSizeForState(float size, ControlStateKind kind);
  virtual float getTitleTTFSizeForState(ControlStateKind kind) const;
  virtual void setTitleBMFontForState(const std::string& fontFile, ControlStateKind kind);
  virtual std::string getTitleBMFontForState(ControlStateKind kind) const;
  virtual void setBackgroundSpriteForState(ui::Scale9Sprite* sprite, ControlStateKind kind);
  virtual ui::Scale9Sprite* getBackgroundSpriteForState(ControlStateKind kind) const;
  virtual void setBackgroundSpriteFrameForState(SpriteFrame* frame, ControlStateKind kind);

  // ---- What is shown now; the next layout takes that of the state again ----
  const std::string& getCurrentTitle() const { return currentTitle; }
  virtual const Color3B& getCurrentTitleColor() const { return currentTitleColor; }
  virtual void setTitleLabel(Node* label) { titleLabel = label; }
  virtual Node* getTitleLabel() const { return titleLabel; }
  virtual void setBackgroundSprite(ui::Scale9Sprite* sprite);
  virtual ui::Scale9Sprite* getBackgroundSprite() const { return backgroundSprite; }

  // ---- Layout ----
  virtual void setMargins(int horizontal, int vertical);  // around the title, on each side
  virtual int getVerticalMargin() const { return verticalMargin; }
  virtual int getHorizontalOrigin() const { return horizontalMargin; }
  virtual void setPreferredSize(const Size& size);  // (0, 0): the background follows the title
  virtual const Size& getPreferredSize() const { return preferredSize; }
  virtual void setLabelAnchorPoint(const Vec2& point);
  virtual const Vec2& getLabelAnchorPoint() const { return labelAnchorPoint; }
  void setAdjustBackgroundImage(bool adjust);
  bool doesAdjustBackgroundImage() const { return adjustBackgroundImage; }
  void needsLayout() override;

  // ---- Pressing ----
  virtual void setZoomOnTouchDown(bool zoom) { zoomOnTouchDown = zoom; }
  virtual bool getZoomOnTouchDown() const { return zoomOnTouchDown; }
  virtual void setScaleRatio(float ratio) { scaleRatio = ratio; }
  virtual float getScaleRatio() const { return scaleRatio; }
  bool isPushed() const { return pushed; }
  void setHighlighted(bool value) override;
  void cleanup() override;

  // ---- These reach the labels and backgrounds of all states ----
  void setOpacity(std::uint8_t opacity) override;
  void updateDisplayedOpacity(std::uint8_t parentOpacity) override;
  void setColor(const Color3B& color) override;
  void updateDisplayedColor(const Color3B& parentColor) override;

  using Node::visit;
  void visit(Renderer* renderer, const Mat4& parentTransform, unsigned parentFlags) override;

 protected:
  bool claims(Touch* touch) const override { return isTouchInside(touch); }
  void hold() override;
  void beginTracking(Touch* touch) override;
  void continueTracking(Touch* touch) override;
  void endTracking(Touch* touch) override;
  void cancelTracking(Touch* touch) override;
  void letGo() override;

 private:
  template <class T>
  using ByState = std::map<ControlStateKind, T>;
  template <class Part>
  bool replacePart(ByState<RefPtr<Part>>& parts, ControlStateKind kind, Part* part, int order);
  void forEachPart(const std::function<void(Node*)>& change);
  void fitBackground();
  void endPress();

  bool pushed = false;
  bool initialised = false;  // no layout before that
  bool adjustBackgroundImage = false;
  bool zoomOnTouchDown = false;
  float scaleRatio = 1.1f;
  int verticalMargin = 2, horizontalMargin = 8;
  Size preferredSize;
  Vec2 labelAnchorPoint;

  std::string currentTitle;
  std::string ownText;  // what the label said before a title covered it
  Color3B currentTitleColor = Color3B::WHITE;
  RefPtr<Node> titleLabel;
  RefPtr<ui::Scale9Sprite> backgroundSprite;

  ByState<std::string> titles;
  ByState<Color3B> titleColors;
  ByState<RefPtr<Node>> titleLabels;  // these and the backgrounds are children, hidden unless they are shown now
  ByState<RefPtr<ui::Scale9Sprite>> backgrounds;
};

}  // namespace engine::extension
