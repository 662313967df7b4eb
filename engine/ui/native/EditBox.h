// A line of text on a stretched background, which the player edits in the device's own text control: with a caret,
// composing and pasting, and above all that the scene draws. A tap begins the editing; return or a tap beside it ends
// it. The box keeps the settings and hands them to its EditBoxImpl. TextField is the widget that draws its text itself.
#pragma once
#include <memory>
#include <string>

#include "engine/events/IMEDelegate.h"
#include "engine/ui/Widget.h"

namespace engine::ui {

class EditBoxImpl;
class Scale9Sprite;

class EditBox : public Widget, public IMEDelegate {
 public:
  enum class InputMode { ANY, EMAIL_ADDRESS, NUMERIC, PHONE_NUMBER, URL, DECIMAL, SINGLE_LINE };
  enum class InputFlag { PASSWORD, SENSITIVE, INITIAL_CAPS_WORD, INITIAL_CAPS_SENTENCE, INITIAL_CAPS_ALL_CHARACTERS };
  enum class KeyboardReturnType { DEFAULT, DONE, SEND, SEARCH, GO };

  // Without its background: one log line, and null.
  static EditBox* create(const Size& size, Scale9Sprite* background);
  static EditBox* create(const Size& size, const std::string& background, TextureResType kind = TextureResType::LOCAL);
  EditBox();
  ~EditBox() override;
  bool initWithSizeAndBackgroundSprite(const Size& size, Scale9Sprite* background);
  bool initWithSizeAndBackgroundSprite(const Size& size, const std::string& background, TextureResType kind);

  // ---- Text: null changes nothing ----
  void setText(const char* text);
  std::string getText() const;
  void setPlaceHolder(const char* text);
  const std::string& getPlaceHolder() const { return placeHolder; }

  // ---- Fonts: a name or a size alone waits for the other ----
  void setFont(const char* fontName, int size);
  void setFontName(const char* fontName);
  void setFontSize(int size);
  void setFontColor(const Color3B& color);
  void setPlaceholderFont(const char* fontName, int size);
  void setPlaceholderFontName(const char* fontName);
  void setPlaceholderFontSize(int size);
  void setPlaceholderFontColor(const Color3B& color);

  // ---- Input ----
  void setInputMode(InputMode mode);
  void setInputFlag(InputFlag flag);  // adds to those set before
  void setReturnType(KeyboardReturnType type);
  void setMaxLength(int length);  // in UTF-16 units; negative for any length, as it is at first
  int getMaxLength() const { return maxLength; }
  void touchDownAction(Ref* sender, TouchEventType type);  // the touch callback, until it is replaced

  // ---- Events: the handler gets "began", "changed", "ended" or "return", and the box ----
  void registerScriptEditBoxHandler(int handler);
  void unregisterScriptEditBoxHandler();
  int getScriptEditBoxHandler() const { return scriptEditBoxHandler; }

  // ---- Keyboard ----
  void keyboardWillShow(const KeyboardNotificationInfo& info) override;
  void keyboardWillHide(const KeyboardNotificationInfo& info) override;

  // ---- Node ----
  using Widget::setPosition;
  void setPosition(const Vec2& position) override;
  void setAnchorPoint(const Vec2& fraction) override;
  void setContentSize(const Size& size) override;
  void setVisible(bool visible) override;
  void updateDisplayedOpacity(std::uint8_t parentOpacity) override;
  void updateDisplayedColor(const Color3B& parentColor) override;
  void onEnter() override;
  void onExitTransitionDidStart() override;  // a scene that covers the box ends the editing
  void onExit() override;
  using Widget::visit;
  void visit(Renderer* renderer, const Mat4& parentTransform, unsigned parentFlags) override;

 protected:
  void adaptRenderers() override;
  bool isTyping() const override;
  void endTyping() override;
  const std::type_info& restingType() const override { return typeid(EditBox); }
  Widget* createCloneInstance() override;
  void copyOwnProperties(Widget* model) override;

 private:
  struct Font {
    std::string name;
    int size = -1;  // not set
  };
  void fitBackground();
  void updatePosition(float delta);

  std::unique_ptr<EditBoxImpl> editBoxImpl;  // null before init
  RefPtr<Scale9Sprite> backgroundSprite;
  std::string placeHolder;
  Font font, placeholderFont;
  int maxLength = 0;
  float adjustHeight = 0;  // how far the screen was last asked to move up
  int scriptEditBoxHandler = 0;
};

}  // namespace engine::ui
