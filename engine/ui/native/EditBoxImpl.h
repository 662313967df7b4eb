// What an EditBox needs of its platform: a text control that follows the box, shows its text, and sends the events of
// editing to the box's script handler. Lengths are design points.
#pragma once
#include <string>

#include "engine/ui/native/EditBox.h"

namespace engine::ui {

class EditBoxImpl {
 public:
  explicit EditBoxImpl(EditBox* editBox) : editBox(editBox) {}
  virtual ~EditBoxImpl() = default;
  virtual bool initWithSize(const Size& size) = 0;
  virtual void copySettings(const EditBoxImpl& model) = 0;  // expects one of the same class

  // ---- Text and fonts ----
  virtual void setText(const std::string& text) = 0;
  virtual std::string getText() const = 0;
  virtual void setPlaceHolder(const std::string& text) = 0;
  virtual void setFont(const std::string& name, int size) = 0;
  virtual void setFontColor(const Color3B& color) = 0;
  virtual void setPlaceholderFont(const std::string& name, int size) = 0;
  virtual void setPlaceholderFontColor(const Color3B& color) = 0;

  // ---- Input ----
  virtual void setInputMode(EditBox::InputMode mode) = 0;
  virtual void setInputFlag(EditBox::InputFlag flag) = 0;
  virtual void setReturnType(EditBox::KeyboardReturnType type) = 0;
  virtual void setMaxLength(int length) = 0;
  virtual int getMaxLength() const = 0;

  // ---- Keyboard ----
  virtual bool isEditing() const = 0;
  virtual void openKeyboard() = 0;
  virtual void closeKeyboard() = 0;
  virtual void doAnimationWhenKeyboardMove(float seconds, float distance) = 0;  // the screen up; back when negative

  // ---- What happened to the box ----
  virtual void setPosition(const Vec2& position) = 0;
  virtual void setAnchorPoint(const Vec2& fraction) = 0;
  virtual void setContentSize(const Size& size) = 0;
  virtual void setVisible(bool) {}                      // for a control that also shows while nobody edits
  virtual void updateDisplayedOpacity(std::uint8_t) {}  // these two: for what shows in the scene
  virtual void updateDisplayedColor(const Color3B&) {}
  virtual void updatePosition(float delta) = 0;
  virtual void visit() = 0;
  virtual void onEnter() = 0;

 protected:
  EditBox* editBox;  // owns it
};

}  // namespace engine::ui
