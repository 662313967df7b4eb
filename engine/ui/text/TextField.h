// A short text that the player types: a touch on it takes the keyboard, a touch elsewhere or Return gives it back.
// It draws the text, a placeholder or a password's mask, but no frame and no caret; an EditBox has those.
// Its events come once a frame and as it leaves the scene, in the order of EventType.
#pragma once
#include "engine/ui/text/LabelWidget.h"
#include "engine/ui/text/UICCTextField.h"
#include "engine/ui/text/WidgetFont.h"

namespace engine::ui {

class TextField : public LabelWidget {
 public:
  enum class EventType { ATTACH_WITH_IME, DETACH_WITH_IME, INSERT_TEXT, DELETE_BACKWARD };
  using EventCallback = std::function<void(Ref* sender, EventType)>;

  static TextField* create();
  static TextField* create(const std::string& placeHolder, const std::string& fontName, int fontSize);
  static Ref* createInstance() { return create(); }
  bool init() override;
  std::string getDescription() const override { return "TextField"; }

  // ---- Text and font ----
  void setString(const std::string& text);  // to a password field it is like typing, with the event
  const std::string& getString() const { return field()->getString(); }
  void setPlaceHolder(const std::string& text);
  const std::string& getPlaceHolder() const { return field()->getPlaceHolder(); }
  void setPlaceHolderColor(const Color3B& color) { field()->setColorSpaceHolder(color); }
  void setPlaceHolderColor(const Color4B& color) { field()->setColorSpaceHolder(color); }
  const Color4B& getPlaceHolderColor() const { return field()->getColorSpaceHolder(); }
  void setTextColor(const Color4B& color) { field()->setTextColor(color); }
  void setFontName(const std::string& name);
  const std::string& getFontName() const { return font.getName(); }
  void setFontSize(int size);
  int getFontSize() const { return font.getSize(); }

  // ---- Layout ----
  void setTextAreaSize(const Size& size) { setContentSize(size); }
  void setTextHorizontalAlignment(TextHAlignment alignment) { field()->setHorizontalAlignment(alignment); }
  void setTextVerticalAlignment(TextVAlignment alignment) { field()->setVerticalAlignment(alignment); }

  // ---- Length, in characters, and passwords ----
  void setMaxLengthEnabled(bool value) { field()->maxLengthEnabled = value; }  // cuts nothing yet
  bool isMaxLengthEnabled() const { return field()->maxLengthEnabled; }
  void setMaxLength(int length);  // counts after setMaxLengthEnabled
  int getMaxLength() const { return field()->maxLength; }
  void setPasswordEnabled(bool enabled);
  bool isPasswordEnabled() const { return field()->passwordEnabled; }
  void setPasswordStyleText(const std::string& mask);  // one printable ASCII character; "*" at first
  const std::string& getPasswordStyleText() const { return passwordStyleText; }  // as last asked for

  // ---- Touches ----
  void setTouchSize(const Size& size) { touchSize = size; }  // of an area around the field's lower left corner
  const Size& getTouchSize() const { return touchSize; }
  void setTouchAreaEnabled(bool value) { useTouchArea = value; }  // that area in place of the content rectangle

  // ---- Keyboard, and the events that wait for the next frame ----
  void attachWithIME();                                          // takes the keyboard
  virtual void didNotSelectSelf() { field()->detachWithIME(); }  // gives it back
  void addEventListener(const EventCallback& callback) { eventCallback = callback; }
  void setAttachWithIME(bool waits) { field()->pending.attach = waits; }  // these: whether that event is yet to come
  bool getAttachWithIME() const { return field()->pending.attach; }
  void setDetachWithIME(bool waits) { field()->pending.detach = waits; }
  bool getDetachWithIME() const { return field()->pending.detach; }
  void setInsertText(bool waits) { field()->pending.insert = waits; }
  bool getInsertText() const { return field()->pending.insert; }
  void setDeleteBackward(bool waits) { field()->pending.deletion = waits; }
  bool getDeleteBackward() const { return field()->pending.deletion; }

  // ---- Widget ----
  bool hitTest(const Vec2& worldPoint) override;
  bool onTouchBegan(Touch* touch, Event* event) override;
  void onEnter() override;
  void onExitTransitionDidStart() override;
  void onExit() override;
  void update(float delta) override;

 protected:
  Label* createLabel() override { return UICCTextField::create("input words here", "Thonburi", 20); }
  void fitLabel() override;
  bool isTyping() const override { return field()->isAttached(); }
  void endTyping() override;
  const std::type_info& restingType() const override { return typeid(TextField); }
  Widget* createCloneInstance() override { return create(); }
  void copyOwnProperties(Widget* model) override;

 private:
  void tellEvents();
  UICCTextField* field() const { return static_cast<UICCTextField*>(labelRenderer.get()); }

  WidgetFont font;
  std::string passwordStyleText;
  Size touchSize;
  bool useTouchArea = false;
  EventCallback eventCallback;
  UICCTextField::Pending telling;  // the events whose callbacks are running
};

}  // namespace engine::ui
