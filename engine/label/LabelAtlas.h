// The cheapest text: each byte of it is a cell of one picture, the cells row by row from a first character. For digits
// and capitals that change all the time; for anything else there is Label.
#pragma once
#include <string>

#include "engine/label/LabelProtocol.h"
#include "engine/scene/sprite/AtlasNode.h"

namespace engine {

class LabelAtlas : public AtlasNode, public LabelProtocol {
 public:
  // Null when the picture can't be loaded or a cell has no size. Sizes are in points.
  static LabelAtlas* create();  // shows nothing until initWithString
  static LabelAtlas* create(const std::string& text, const std::string& plistFile);
  static LabelAtlas* create(const std::string& text, const std::string& imageFile, int itemWidth, int itemHeight,
                            int firstCharacter);
  bool initWithString(const std::string& text, const std::string& plistFile);
  bool initWithString(const std::string& text, const std::string& imageFile, int itemWidth, int itemHeight,
                      int firstCharacter);
  bool initWithString(const std::string& text, Texture2D* texture, int itemWidth, int itemHeight, int firstCharacter);
  std::string getDescription() const override;

  void setString(const std::string& text) override;
  const std::string& getString() const override { return text; }
  void updateAtlasValues() override;

 protected:
  void updateColor() override { updateAtlasValues(); }

 private:
  Color4B quadColor() const;

  std::string text;
  int firstCharacter = 0;
};

}  // namespace engine
