// A text in a bitmap font, as a widget. It shows nothing until it has a font file. With a size of its own it is scaled
// to that, not wrapped.
#pragma once
#include "engine/ui/text/LabelWidget.h"

namespace engine::ui {

class TextBMFont : public LabelWidget {
 public:
  static TextBMFont* create();
  static TextBMFont* create(const std::string& text, const std::string& fontFile);
  static Ref* createInstance() { return create(); }
  std::string getDescription() const override { return "TextBMFont"; }

  void setFntFile(const std::string& fontFile);
  void setString(const std::string& text);
  const std::string& getString() const { return stringValue; }

 protected:
  const std::type_info& restingType() const override { return typeid(TextBMFont); }
  Widget* createCloneInstance() override { return create(); }
  void copyOwnProperties(Widget* model) override;

 private:
  void showString();

  std::string fntFileName;
  std::string stringValue;
};

}  // namespace engine::ui
