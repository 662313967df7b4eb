// The label inside a TextField. To typing it adds a greatest length in characters and a mask for passwords, and it
// notes what happens for the widget, which tells the game once a frame. It notes nothing before it first enters a
// scene.
#pragma once
#include "engine/label/TextFieldTTF.h"

namespace engine::ui {

class UICCTextField : public TextFieldTTF, public TextFieldDelegate {
 public:
  struct Pending {  // what has happened since the widget last looked
    bool attach = false, detach = false, insert = false, deletion = false;
  };

  static UICCTextField* create(const std::string& placeHolder, const std::string& fontName, float fontSize);

  // ---- Text ----
  void setString(const std::string& text) override;
  std::string cutToFit(const std::string& text, int present) const;  // behind so many characters
  void setPasswordStyleText(const std::string& mask);                // refuses all but one printable ASCII character

  // ---- Keyboard ----
  bool attachWithIME() override;
  bool isAttached() const { return attached; }
  void didAttachWithIME() override { attached = true; }
  void didDetachWithIME() override { attached = false; }
  void insertText(const char* text, std::size_t length) override;
  bool onTextFieldAttachWithIME(TextFieldTTF* sender) override;
  bool onTextFieldDetachWithIME(TextFieldTTF* sender) override;
  bool onTextFieldInsertText(TextFieldTTF* sender, const char* text, std::size_t length) override;
  bool onTextFieldDeleteBackward(TextFieldTTF* sender, const char* text, std::size_t length) override;

  // ---- Node ----
  void onEnter() override;
  using TextFieldTTF::visit;
  void visit(Renderer* renderer, const Mat4& parentTransform, unsigned parentFlags) override;

  // These show with the next setString.
  bool maxLengthEnabled = false;
  int maxLength = 0;
  bool passwordEnabled = false;
  Pending pending;

 private:
  char passwordMask = '*';
  bool attached = false;
};

}  // namespace engine::ui
