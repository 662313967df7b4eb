// The base of buttons, texts, sliders and of the layouts that hold them: a node that takes touches, has a normal, a
// pressed and a disabled look, may size and place itself as a fraction of its parent, takes the focus, and is cloned.
// It draws nothing itself. A subclass keeps what draws it, its renderers, as protected children and overrides the hooks
// below; CONTRIBUTING.md has the steps.
#pragma once
#include <array>
#include <functional>
#include <set>
#include <string>

#include "engine/scene/core/ProtectedNode.h"
#include "engine/scene/core/touchReach.h"
#include "engine/ui/layout/LayoutParameter.h"

namespace engine {
class Event;
class EventListenerTouchOneByOne;
}  // namespace engine

namespace engine::ui {

class Widget : public ProtectedNode, public LayoutParameterProtocol, public TouchShield {
 public:
  enum class TouchEventType { BEGAN, MOVED, ENDED, CANCELED };  // the last also when a touch ends beside the widget
  enum class SizeType { ABSOLUTE, PERCENT };
  enum class PositionType { ABSOLUTE, PERCENT };
  enum class BrightStyle { NONE = -1, NORMAL, HIGHLIGHT };
  enum class TextureResType { LOCAL, PLIST };  // an image file; a frame of a loaded sprite sheet
  enum class FocusDirection { LEFT, RIGHT, UP, DOWN };
  using TouchCallback = std::function<void(Ref* sender, TouchEventType)>;
  using ClickCallback = std::function<void(Ref* sender)>;
  using EditorEventCallback = std::function<void(Ref* sender, int code)>;

  static Widget* create();
  Widget();
  ~Widget() override;
  bool init() override;
  std::string getDescription() const override { return "Widget"; }

  // ---- State and looks ----
  virtual void setEnabled(bool value) { enabled = value; }  // for touches, also those of widgets below; no other look
  bool isEnabled() const { return enabled; }
  void setBright(bool bright);  // false is the disabled look
  bool isBright() const { return bright; }
  void setBrightStyle(BrightStyle style);
  void setHighlighted(bool highlighted);
  bool isHighlighted() const { return highlighted; }

  // ---- Touches ----
  virtual void setTouchEnabled(bool enabled);
  bool isTouchEnabled() const { return touchListener; }
  void setPropagateTouchEvents(bool value) { propagateTouchEvents = value; }  // the parent hears of each phase
  bool isPropagateTouchEvents() const { return propagateTouchEvents; }
  void setSwallowTouches(bool swallow);  // only while touches are enabled, which starts with true
  bool isSwallowTouches() const;
  virtual bool hitTest(const Vec2& worldPoint);
  bool isClippingParentContainsPoint(const Vec2& worldPoint);  // inside every clipping layout above
  bool stopsTouchAt(const Vec2& worldPoint) override;
  void addTouchEventListener(const TouchCallback& callback) { touchCallback = callback; }  // each replaces the last
  void addClickEventListener(const ClickCallback& callback) { clickCallback = callback; }
  virtual void addCCSEventListener(const EditorEventCallback& callback) { editorEventCallback = callback; }
  const Vec2& getTouchBeganPosition() const { return touchBeganPosition; }  // in the world
  const Vec2& getTouchMovePosition() const { return touchMovePosition; }
  const Vec2& getTouchEndPosition() const { return touchEndPosition; }
  // The caller holds the widget, as its listener does: they go on after callbacks that may have removed it.
  virtual bool onTouchBegan(Touch* touch, Event* event);
  virtual void onTouchMoved(Touch* touch, Event* event);
  virtual void onTouchEnded(Touch* touch, Event* event);
  virtual void onTouchCancelled(Touch* touch, Event* event);
  virtual void letGo(Touch* touch, Event* event);  // of a touch that is lost, without an event
  virtual void interceptTouchFromChild(TouchEventType type, Widget* sender, Touch* touch);  // passes it up
  void loseTouch(Touch* touch);  // until it is lifted, it presses nothing here
  bool hasLost(Touch* touch) const;

  // ---- Size ----
  // While it ignores the size, as it does at first, a widget is as large as its renderer.
  void setContentSize(const Size& size) override;
  virtual void resize(const Size& size) { setContentSize(size); }
  const Size& getCustomSize() const { return customSize; }
  virtual const Size& getLayoutSize() const { return contentSize; }
  virtual void ignoreContentAdaptWithSize(bool ignore);
  bool isIgnoreContentAdaptWithSize() const { return ignoreSize; }
  void setUnifySizeEnabled(bool value) { unifySize = value; }  // the size set last holds, be it a new renderer's
  bool isUnifySizeEnabled() const { return unifySize; }
  void setSizeType(SizeType type) { sizeType = type; }
  SizeType getSizeType() const { return sizeType; }
  virtual void setSizePercent(const Vec2& fraction);  // 1 is the parent's size
  const Vec2& getSizePercent() const { return sizePercent; }
  virtual Node* getVirtualRenderer() { return this; }
  virtual Size getVirtualRendererSize() const { return contentSize; }

  // ---- Position ----
  using ProtectedNode::setPosition;  // the form with x and y leaves the percent alone
  void setPosition(const Vec2& position) override;
  void setPositionType(PositionType type) { positionType = type; }
  PositionType getPositionType() const { return positionType; }
  void setPositionPercent(const Vec2& fraction);
  const Vec2& getPositionPercent() const { return positionPercent; }
  void updateSizeAndPosition();  // as on entering, and when the parent widget's size changes
  void updateSizeAndPosition(const Size& parentSize);
  Vec2 getWorldPosition() const;
  float getLeftBoundary() const { return position.x - anchorPoint.x * contentSize.width; }  // in the parent, unscaled
  float getBottomBoundary() const { return position.y - anchorPoint.y * contentSize.height; }
  float getRightBoundary() const { return getLeftBoundary() + contentSize.width; }
  float getTopBoundary() const { return getBottomBoundary() + contentSize.height; }

  // ---- Mirroring: a negative scale that the getters hide ----
  virtual void setFlippedX(bool flipped);
  virtual bool isFlippedX() const { return flippedX; }
  virtual void setFlippedY(bool flipped);
  virtual bool isFlippedY() const { return flippedY; }
  void setScaleX(float scale) override { ProtectedNode::setScaleX(flippedX ? -scale : scale); }
  float getScaleX() const override { return flippedX ? -scaleX : scaleX; }
  void setScaleY(float scale) override { ProtectedNode::setScaleY(flippedY ? -scale : scale); }
  float getScaleY() const override { return flippedY ? -scaleY : scaleY; }
  void setScale(float scale) override;
  void setScale(float x, float y) override;
  float getScale() const override { return getScaleX(); }

  // ---- In a layout ----
  void setLayoutParameter(LayoutParameter* parameter);  // one of each kind is kept; the last one counts
  LayoutParameter* getLayoutParameter() const override { return layoutParameters[int(layoutParameterType)]; }
  Widget* getParentWidget() const { return dynamic_cast<Widget*>(parent); }
  static Widget* findAncestorWidget(Node* node);  // passes over plain nodes

  // ---- Focus: one widget of the program has it. It has no look; an EventListenerFocus hears of each move ----
  void setFocused(bool focused);  // tells nobody, not even the widget that had it
  bool isFocused() const { return focused; }
  void setFocusEnabled(bool value) { focusEnabled = value; }
  bool isFocusEnabled() const { return focusEnabled; }
  void requestFocus();
  static Widget* getCurrentFocusedWidget();
  virtual Widget* findNextFocusedWidget(FocusDirection direction, Widget* current);  // and moves the focus there
  void dispatchFocusEvent(Widget* losing, Widget* gaining);
  static void onFocusChangedDefault(Widget* losing, Widget* gaining);  // keeps the flags
  static void enableDpadNavigation(bool enabled);                      // by the arrows, until the focused widget ends
  std::function<void(Widget* losing, Widget* gaining)> focusChangedCallback = onFocusChangedDefault;
  std::function<Widget*(FocusDirection)> nextFocusCallback;  // asked before the layouts

  // ---- What editors store ----
  void setActionTag(int value) { actionTag = value; }
  int getActionTag() const { return actionTag; }
  void setCallbackType(const std::string& value) { callbackType = value; }
  const std::string& getCallbackType() const { return callbackType; }
  void setCallbackName(const std::string& value) { callbackName = value; }
  const std::string& getCallbackName() const { return callbackName; }

  // ---- Cloning ----
  Widget* clone();  // with its callbacks, and with those of its children that are widgets

  // ---- Life cycle ----
  void onEnter() override;
  void cleanup() override;
  void pause() override;
  void visit(Renderer* renderer, const Mat4& parentTransform, unsigned parentFlags) override;
  using ProtectedNode::visit;

 protected:
  // ---- Hooks for renderers ----
  virtual void createRenderers() {}  // once, at the start of init
  virtual void showNormalState() {}
  virtual void showPressedState() {}
  virtual void showDisabledState() {}
  virtual void onContentSizeChanged();  // after every setContentSize, also with the same size
  virtual void adaptRenderers() {}      // before each visit. Whoever leaves it work calls wake()
  // A class whose renderers draw all of it answers its own type, and then rests when they do.
  virtual const std::type_info& restingType() const { return typeid(Widget); }
  void visitAdapted(Renderer* renderer, const Mat4& parentTransform, unsigned parentFlags);  // the rest of visit
  void adaptContentSizeToRenderer(const Size& rendererSize);  // after a renderer has changed
  void reapplyColorAndOpacity();                              // for a renderer that was made later
  virtual bool isClippingEnabled() const { return false; }
  virtual bool wasFlyingUnder(Touch*) const { return false; }  // the finger came down to stop it

  // ---- Events ----
  // Calls a game's callback with the widget as the sender. The callback may replace itself and remove the widget:
  // whoever goes on afterwards holds a reference of their own.
  template <class Callback, class... Arguments>
  void emit(const Callback& callback, Arguments... arguments) {
    if (!callback) return;
    const RefPtr<Widget> self = this;
    const Callback copy = callback;
    copy(this, arguments...);
  }
  // An event of the subclass: to its own callback, then to the editor's.
  template <class Callback, class EventType>
  void emitEvent(const Callback& callback, EventType type) {
    const RefPtr<Widget> self = this;
    emit(callback, type);
    emit(editorEventCallback, int(type));
  }
  void sendTouchBeganEvent() { emit(touchCallback, TouchEventType::BEGAN); }
  void sendTouchMovedEvent() { emit(touchCallback, TouchEventType::MOVED); }
  virtual void sendTouchEndedEvent();  // and the click
  virtual void sendTouchCanceledEvent() { emit(touchCallback, TouchEventType::CANCELED); }
  void tellParent(TouchEventType type, Touch* touch);  // when it propagates
  bool takesTouches() const;                           // it and all above it are visible and enabled
  bool keepsTouch(Touch* touch);                       // it was not lost before, nor is it now

  // ---- Typing, for a widget that takes the keyboard ----
  // From the beginning of its typing on: ends it when the widget becomes hidden or disabled, or a panel around it does.
  // A game that closes a dialog so wants its keys back.
  void watchTyping();
  virtual bool isTyping() const { return false; }
  virtual void endTyping() {}

  // ---- Hooks for cloning, called on the copy but for the first ----
  virtual Widget* createCloneInstance() { return create(); }  // a class without its own gets clones of its base class
  void copyProperties(Widget* model);
  virtual void copyOwnProperties(Widget*) {}      // also what has changed in widgets that init makes
  virtual void cloneChildrenFrom(Widget* model);  // but for those that init makes
  // For cloneChildrenFrom: the children of the model which the copy has already, since a game's own class makes them in
  // its init. What was added to those later is cloned here.
  std::set<Node*> matchOwnChildren(Widget* model);

  bool enabled = true;
  bool bright = true;
  bool highlighted = false;
  bool hit = false;  // by the last touch that began, unless that only stopped a list
  bool propagateTouchEvents = true;
  bool ignoreSize = false;
  bool unifySize = false;
  bool flippedX = false, flippedY = false;
  BrightStyle brightStyle = BrightStyle::NONE;
  Size customSize;  // the size asked for
  Vec2 touchBeganPosition, touchMovePosition, touchEndPosition;
  Vec2 placeAtPress;  // of the widget, in the world
  EditorEventCallback editorEventCallback;

 private:
  bool isHitBy(const Vec2& worldPoint);
  bool stopsFlight(Touch* touch) const;
  bool hasSlippedAway();
  void giveUpTouch();
  void dropFocus();

  bool focused = false;
  bool focusEnabled = true;
  SizeType sizeType = SizeType::ABSOLUTE;
  PositionType positionType = PositionType::ABSOLUTE;
  Vec2 sizePercent, positionPercent;
  RefPtr<EventListenerTouchOneByOne> touchListener;
  RefPtr<Touch> heldTouch;  // from its beginning until the parent has heard of its end
  WeakPtr<Touch> lostTouch;
  TouchCallback touchCallback;
  ClickCallback clickCallback;
  std::array<RefPtr<LayoutParameter>, 3> layoutParameters;  // by kind
  LayoutParameter::Type layoutParameterType = LayoutParameter::Type::NONE;
  int actionTag = 0;
  std::string callbackType, callbackName;
};

}  // namespace engine::ui
