// A menu item that shows a text in a font of the system.
#pragma once
#include "engine/content2d/menu/MenuItemLabel.h"

namespace engine {

class MenuItemFont : public MenuItemLabel {
 public:
  static MenuItemFont* create(const std::string& text, const Callback& callback = nullptr);
  bool initWithString(const std::string& text, const Callback& callback);

  // ---- For items made from now on ----
  static void setFontSize(int size);
  static int getFontSize();
  static void setFontName(const std::string& name);
  static const std::string& getFontName();

  // ---- Of this item ----
  void setFontSizeObj(int size);
  int getFontSizeObj() const { return fontSize; }
  void setFontNameObj(const std::string& name);
  const std::string& getFontNameObj() const { return fontName; }

 private:
  int fontSize = 0;
  std::string fontName;
};

}  // namespace engine
