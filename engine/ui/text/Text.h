// A text as a widget, in a TrueType font or a font of the system: Text::create("Hello", "fonts/title.ttf", 24).
// It is as large as its text. For lines that wrap in a box, call ignoreContentAdaptWithSize(false) and set the size.
#pragma once
#include "engine/platform/FontDefinition.h"
#include "engine/ui/text/LabelWidget.h"
#include "engine/ui/text/WidgetFont.h"

namespace engine::ui {

class Text : public LabelWidget {
 public:
  enum class Type { SYSTEM, TTF };

  static Text* create();
  static Text* create(const std::string& text, const std::string& fontName, int fontSize);
  static Ref* createInstance() { return create(); }
  using LabelWidget::init;
  virtual bool init(const std::string& text, const std::string& fontName, int fontSize);
  std::string getDescription() const override { return "Label"; }

  // ---- Text and font ----
  void setString(const std::string& text);
  const std::string& getString() const;
  void setFontName(const std::string& name);
  const std::string& getFontName() const { return font.getName(); }
  void setFontSize(int size);
  int getFontSize() const { return font.getSize(); }
  Type getType() const { return font.isTrueType() ? Type::TTF : Type::SYSTEM; }

  // ---- Layout ----
  void setTextAreaSize(const Size& size);  // lasts only while the widget does not ignore its size
  Size getTextAreaSize() const;
  void setTextHorizontalAlignment(TextHAlignment alignment);
  TextHAlignment getTextHorizontalAlignment() const;
  void setTextVerticalAlignment(TextVAlignment alignment);
  TextVAlignment getTextVerticalAlignment() const;

  // ---- Colour and effects ----
  void setTextColor(const Color4B& color);
  const Color4B& getTextColor() const;
  void setTouchScaleChangeEnabled(bool value) { touchScaleChangeEnabled = value; }  // it grows while pressed
  bool isTouchScaleChangeEnabled() const { return touchScaleChangeEnabled; }
  void enableShadow(const Color4B& color = Color4B::BLACK, const Size& offset = Size(2, -2), int blurRadius = 0);
  void enableOutline(const Color4B& color, int size = -1);
  void enableGlow(const Color4B& color);  // TrueType only
  void disableEffect();

 protected:
  void fitLabel() override;
  void showNormalState() override { growBy(0); }
  void showPressedState() override { growBy(0.5f); }
  const std::type_info& restingType() const override { return typeid(Text); }
  Widget* createCloneInstance() override { return create(); }
  void copyOwnProperties(Widget* model) override;

 private:
  void effectChanged();
  void growBy(float offset);

  WidgetFont font;
  Vec2 normalScale{1, 1};
  bool touchScaleChangeEnabled = false;
};

}  // namespace engine::ui
