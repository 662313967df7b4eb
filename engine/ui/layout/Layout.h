// The widget that holds other widgets: a panel. It may place them as a stack, a row or against each other, has a colour
// and a picture as its background, clips what sticks out, and leads the focus from child to child.
// Placing waits for the next visit. It follows changes of the layout itself; after one of a child, call
// requestDoLayout.
#pragma once
#include "engine/ui/Widget.h"
#include "engine/ui/layout/LayoutManager.h"

namespace engine {
class LayerColor;
}  // namespace engine

namespace engine::ui {

class Scale9Sprite;

class Layout : public Widget, public LayoutProtocol, public TouchGate {
 public:
  enum class Type { ABSOLUTE, VERTICAL, HORIZONTAL, RELATIVE };
  enum class ClippingType { STENCIL, SCISSOR };
  enum class BackGroundColorType { NONE, SOLID, GRADIENT };

  static Layout* create();
  static Ref* createInstance() { return create(); }
  Layout();
  ~Layout() override;
  bool init() override;
  std::string getDescription() const override { return "Layout"; }

  // ---- Children: a widget gets the kind of layout parameter that it needs here ----
  void addChild(Node* child) override;
  void addChild(Node* child, int localZOrder) override;
  void addChild(Node* child, int localZOrder, int tag) override;
  void addChild(Node* child, int localZOrder, const std::string& name) override;
  void removeChild(Node* child, bool cleanup = true) override;
  void removeAllChildrenWithCleanup(bool cleanup) override;
  // For the view that keeps a list of the children: told of each that has left, in whatever way.
  void setChildRemovedCallback(const std::function<void(Node*)>& callback) { childRemovedCallback = callback; }

  // ---- Placing ----
  virtual void setLayoutType(Type type);
  virtual Type getLayoutType() const { return layoutType; }
  void requestDoLayout();    // before the next drawing
  void forceDoLayout();      // now
  void doLayout() override;  // if one is due
  LayoutManager* makeLayoutManager() override;
  Size layoutContentSize() const override { return getContentSize(); }
  const Vector<Node*>& layoutElements() const override { return getChildren(); }

  // ---- Background colour: the type says which of them show ----
  void setBackGroundColorType(BackGroundColorType type);
  BackGroundColorType getBackGroundColorType() const { return backGroundColorType; }
  void setBackGroundColor(const Color3B& color);  // shows after setBackGroundColorType
  void setBackGroundColor(const Color3B& start, const Color3B& end);
  const Color3B& getBackGroundColor() const { return backGroundColor; }
  const Color3B& getBackGroundStartColor() const { return backGroundStartColor; }
  const Color3B& getBackGroundEndColor() const { return backGroundEndColor; }
  void setBackGroundColorOpacity(std::uint8_t opacity);
  std::uint8_t getBackGroundColorOpacity() const { return backGroundColorOpacity; }
  void setBackGroundColorVector(const Vec2& vector);
  const Vec2& getBackGroundColorVector() const { return backGroundColorVector; }

  // ---- Background image: in the middle at its own size, or stretched in nine slices ----
  void setBackGroundImage(const std::string& fileName, TextureResType type = TextureResType::LOCAL);
  void removeBackGroundImage();
  void setBackGroundImageScale9Enabled(bool enabled);
  bool isBackGroundImageScale9Enabled() const { return backGroundScale9Enabled; }
  void setBackGroundImageCapInsets(const Rect& insets);
  const Rect& getBackGroundImageCapInsets() const { return backGroundImageCapInsets; }
  void setBackGroundImageColor(const Color3B& color);
  const Color3B& getBackGroundImageColor() const { return backGroundImageColor; }
  void setBackGroundImageOpacity(std::uint8_t opacity);
  std::uint8_t getBackGroundImageOpacity() const { return backGroundImageOpacity; }
  // The picture's own size; with nine slices, that of the layout when it was loaded.
  const Size& getBackGroundImageTextureSize() const { return backGroundImageTextureSize; }

  // ---- Clipping ----
  virtual void setClippingEnabled(bool enabled);  // of the picture and of touches
  bool isClippingEnabled() const override { return bool(clipping); }
  // A stencil follows every move and turn. A scissor costs less, but is upright and stays where the layout was when it
  // entered the scene or was last sized.
  void setClippingType(ClippingType type);
  ClippingType getClippingType() const { return clippingType; }
  bool letsIn(const Vec2& worldPoint, const Node* node) const override;
  const Rect& computeClippingRect();  // the scissor's box in the scene, before those around it cut it

  // ---- Focus ----
  void setLoopFocus(bool value) { loopFocus = value; }
  bool isLoopFocus() const { return loopFocus; }
  void setPassFocusToChild(bool value) { passFocusToChild = value; }
  bool isPassFocusToChild() const { return passFocusToChild; }
  Widget* findNextFocusedWidget(FocusDirection direction, Widget* current) override;
  // The place among the children of the one that gets a focus which enters. It is chosen anew whenever the focus
  // comes from some widget: the child nearest to that, or the farthest.
  std::function<int(FocusDirection, Widget* base)> passFocusCallback;
  virtual Layout* focusContainer() const { return nullptr; }  // what holds the widgets that can have it, if not itself

  // ---- Life cycle ----
  void onEnter() override;
  void visit(Renderer* renderer, const Mat4& parentTransform, unsigned parentFlags) override;
  using Widget::visit;

 protected:
  void onContentSizeChanged() override;
  const std::type_info& restingType() const override { return typeid(Layout); }
  Widget* createCloneInstance() override { return create(); }
  void copyOwnProperties(Widget* model) override;

  bool doLayoutDirty = true;

 private:
  struct Clipping;
  void supplyLayoutParameter(Node* child);
  void updateBackGroundColor();
  void updateBackGroundImage();
  void tint(Node* part, const Color3B& color, std::uint8_t opacity) const;

  // LayoutFocus.cpp
  Widget* giveFocusTo(Widget* target, FocusDirection direction);
  Widget* chooseFocusChild(FocusDirection direction, Widget* base);
  void chooseChildSearchRule(FocusDirection direction, Widget* base);
  void useChildSearchRule(bool nearest);

  Type layoutType = Type::ABSOLUTE;
  std::function<void(Node*)> childRemovedCallback;

  BackGroundColorType backGroundColorType = BackGroundColorType::NONE;
  RefPtr<LayerColor> backGroundLayer;  // a LayerGradient for that type, null for none
  Color3B backGroundColor = Color3B::WHITE, backGroundStartColor = Color3B::WHITE, backGroundEndColor = Color3B::WHITE;
  Vec2 backGroundColorVector{0, -1};
  std::uint8_t backGroundColorOpacity = 255;

  RefPtr<Scale9Sprite> backGroundImage;
  std::string backGroundImageFileName;
  TextureResType backGroundImageTexType = TextureResType::LOCAL;
  bool backGroundScale9Enabled = false;
  Rect backGroundImageCapInsets;
  Size backGroundImageTextureSize;
  Color3B backGroundImageColor = Color3B::WHITE;
  std::uint8_t backGroundImageOpacity = 255;

  std::shared_ptr<Clipping> clipping;  // while it is enabled
  ClippingType clippingType = ClippingType::STENCIL;
  Rect clippingRect;
  bool clippingRectDirty = true;

  bool loopFocus = false;
  bool passFocusToChild = true;
};

}  // namespace engine::ui
