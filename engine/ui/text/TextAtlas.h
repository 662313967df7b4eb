// A text whose characters are the equal cells of one picture, as a widget: for scores and counters.
//   TextAtlas::create("120", "digits.png", 16, 24, "0");  // the first cell shows "0"
#pragma once
#include "engine/ui/text/LabelWidget.h"

namespace engine::ui {

class TextAtlas : public LabelWidget {
 public:
  static TextAtlas* create();
  static TextAtlas* create(const std::string& text, const std::string& imageFile, int itemWidth, int itemHeight,
                           const std::string& firstCharacter);
  static Ref* createInstance() { return create(); }
  std::string getDescription() const override { return "TextAtlas"; }

  void setProperty(const std::string& text, const std::string& imageFile, int itemWidth, int itemHeight,
                   const std::string& firstCharacter);
  void setString(const std::string& text);
  const std::string& getString() const;

 protected:
  const std::type_info& restingType() const override { return typeid(TextAtlas); }
  Widget* createCloneInstance() override { return create(); }
  void copyOwnProperties(Widget* model) override;

 private:
  std::string charMapFileName;
  int itemWidth = 0, itemHeight = 0;
  std::string startCharMap;
};

}  // namespace engine::ui
