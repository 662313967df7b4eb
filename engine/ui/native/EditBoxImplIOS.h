// The edit box on this device. While the player edits, kit's text field lies over the picture where the box is. At
// other times two labels in the box show the text or the placeholder, so that they move and are clipped with the scene.
#pragma once
#include "engine/ui/native/EditBoxImpl.h"
#include "kit/textfield.h"

namespace engine {
class Label;
}

namespace engine::ui {

class EditBoxImplIOS : public EditBoxImpl, private kit::TextField::Delegate {
 public:
  explicit EditBoxImplIOS(EditBox* editBox);
  ~EditBoxImplIOS() override;
  bool initWithSize(const Size& size) override;  // expects to come first
  void copySettings(const EditBoxImpl& model) override;

  // ---- Text and fonts ----
  void setText(const std::string& text) override;
  std::string getText() const override;
  void setPlaceHolder(const std::string& text) override;
  void setFont(const std::string& name, int size) override;
  void setFontColor(const Color3B& color) override;
  void setPlaceholderFont(const std::string& name, int size) override;
  void setPlaceholderFontColor(const Color3B& color) override;

  // ---- Input ----
  void setInputMode(EditBox::InputMode mode) override;
  void setInputFlag(EditBox::InputFlag flag) override;
  void setReturnType(EditBox::KeyboardReturnType type) override;
  void setMaxLength(int length) override { maxTextLength = length; }
  int getMaxLength() const override { return maxTextLength; }

  // ---- Keyboard ----
  bool isEditing() const override { return editing; }
  void openKeyboard() override;
  void closeKeyboard() override;
  void doAnimationWhenKeyboardMove(float seconds, float distance) override;

  // ---- What happened to the box ----
  void setPosition(const Vec2&) override { placeField(); }
  void setAnchorPoint(const Vec2&) override { placeField(); }
  void setContentSize(const Size& size) override;
  void updateDisplayedOpacity(std::uint8_t opacity) override;
  void updateDisplayedColor(const Color3B& color) override;
  void updatePosition(float) override { placeField(); }
  void visit() override { placeField(); }  // timers stand still while the game is paused, as when its window is resized
  void onEnter() override { refreshInactiveText(); }

  // ---- The labels ----
  virtual void refreshInactiveText();  // unless the field shows
  virtual void onEndEditing();

 private:
  bool allowsText(const std::string& edited) override;
  void editingBegan() override;
  void textChanged() override;
  void editingEnded() override;
  void send(const char* event);

  Label* addLabel(const Color3B& color);
  template <class Value>
  void restyle(Value kit::TextField::Style::*setting, const Value& value);
  void placeField();

  kit::TextField field{*this};
  RefPtr<Label> label, labelPlaceHolder;  // the first also keeps the font's size in design points
  int maxTextLength = -1;
  bool editing = false;
};

}  // namespace engine::ui
