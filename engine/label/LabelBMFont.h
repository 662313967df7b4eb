// A label in a bitmap font. It shows its text with a Label, which new code uses itself.
#pragma once
#include <string>

#include "engine/label/LabelProtocol.h"
#include "engine/platform/FontDefinition.h"
#include "engine/scene/core/Node.h"
#include "engine/scene/core/TextureProtocol.h"

namespace engine {

class Label;
class Sprite;

class LabelBMFont : public Node, public LabelProtocol, public BlendProtocol {
 public:
  static LabelBMFont* create();  // without a font yet
  static LabelBMFont* create(const std::string& text, const std::string& fontFile, float width = 0,
                             TextHAlignment alignment = TextHAlignment::LEFT, const Vec2& imageOffset = Vec2());
  LabelBMFont();
  bool initWithString(const std::string& text, const std::string& fontFile, float width = 0,
                      TextHAlignment alignment = TextHAlignment::LEFT, const Vec2& imageOffset = Vec2());
  std::string getDescription() const override;

  void setString(const std::string& text) override;
  const std::string& getString() const override;
  // Changes nothing when the font can't be used.
  void setFntFile(const std::string& fontFile, const Vec2& imageOffset = Vec2());
  const std::string& getFntFile() const { return fntFile; }
  virtual void setAlignment(TextHAlignment alignment);
  virtual void setWidth(float width);  // where lines wrap
  virtual void setLineBreakWithoutSpace(bool anywhere);
  virtual Sprite* getLetter(int index);
  void setBlendFunc(const BlendFunc& value) override;
  const BlendFunc& getBlendFunc() const override;

  // ---- Node ----
  Node* getChildByTag(int index) const override;  // the letter, as getLetter
  void setColor(const Color3B& color) override;
  const Color3B& getColor() const override;
  void setOpacityModifyRGB(bool modify) override;
  bool isOpacityModifyRGB() const override;
  const Size& getContentSize() const override;

 private:
  void refresh() const;

  std::string fntFile;
  RefPtr<Label> label;  // its child, which a game may take away
};

}  // namespace engine
