// The font of a widget's label. A name that is an existing file is a TrueType font, any other a font of the system.
// Until they are set, name and size are only what the getters answer: the label keeps the font that it was made with.
#pragma once
#include <string>

namespace engine {
class Label;
}

namespace engine::ui {

class WidgetFont {
 public:
  static Label* createLabel(const std::string& text, const std::string& name, float size);  // null for a broken file

  void setName(Label* label, const std::string& name);
  const std::string& getName() const { return name; }
  void setSize(Label* label, float size);
  int getSize() const;
  bool isTrueType() const { return trueType; }
  void copy(Label* label, const WidgetFont& model);  // what was set there

 private:
  void apply(Label* label) const;

  std::string name = "Thonburi";
  float size = 10;
  bool trueType = false;
  bool hasName = false, hasSize = false;
};

// For a name that a script or a file gives. Hands it on, and tells when it is that of a file which the game lacks.
const std::string& checkFontName(const std::string& name);

}  // namespace engine::ui
