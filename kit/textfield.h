// The native text control: one line without a background, and a steady caret at its end. While it is first responder
// it takes typed, composed and pasted text, and backspace; return ends the editing. It has no selection.
#pragma once
#include <array>
#include <string>

#include "kit/view.h"

namespace kit {

class TextField : public View {
 public:
  // All but the first may end the field.
  struct Delegate {
    virtual bool allowsText(const std::string& edited) = 0;  // before each edit: what the text would become
    virtual void editingBegan() = 0;
    virtual void textChanged() = 0;
    virtual void editingEnded() = 0;

   protected:
    ~Delegate() = default;
  };

  struct Style {
    std::string font = "sans-serif";  // as TextStyle takes it
    double fontSize = 17;             // points
    double inset = 0;                 // at the left and the right
    std::array<std::uint8_t, 3> color = {255, 255, 255};
    std::string placeholder;
    bool secure = false;  // shows a bullet for each character
    bool operator==(const Style&) const = default;
  };

  // Wishes to a keyboard on the screen. A hardware keyboard types what it types.
  struct Keyboard {
    enum class Kind { Default, Email, DecimalPad, PhonePad, URL } kind = Kind::Default;
    enum class Capitals { None, Words, Sentences, All } capitals = Capitals::None;
    enum class ReturnKey { Default, Done, Send, Search, Go } returnKey = ReturnKey::Default;
    bool corrects = true;
  };

  static constexpr const char* BULLET = "\u25cf";

  explicit TextField(Delegate& delegate) : View({}), delegate(delegate) {}

  const std::string& text() const { return content; }
  void setText(const std::string& text);  // is no edit: the delegate hears nothing
  const Style& style() const { return look; }
  void setStyle(const Style& style);
  Keyboard keyboard;

  // ---- View ----
  const ViewPicture* picture() override;
  bool canBecomeFirstResponder() override { return true; }
  void didBecomeFirstResponder() override;
  void didResignFirstResponder() override;
  void insertText(const std::string& text) override;
  void deleteBackward() override;
  void setMarkedText(const std::string& text) override;
  void unmarkText() override { paste(std::string(marked)); }
  void paste(const std::string& text) override;

 private:
  void edit(const std::string& edited);
  std::string shownText(std::size_t mostCharacters) const;
  void draw(const Size& pixels, double scale);

  Delegate& delegate;
  Style look;
  std::string content;
  std::string marked;    // being composed: shown after the content, but no part of it yet
  bool editing = false;  // the delegate has heard of a beginning, and of no end since

  ViewPicture drawn;
  Size drawnPixels;  // the field's size at that time
  bool outdated = true;
};

}  // namespace kit
