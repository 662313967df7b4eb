// A label in a font of the system. It shows its text with a Label, which new code uses itself.
#pragma once
#include <string>

#include "engine/label/LabelProtocol.h"
#include "engine/platform/FontDefinition.h"
#include "engine/scene/core/Node.h"
#include "engine/scene/core/TextureProtocol.h"

namespace engine {

class Label;

class LabelTTF : public Node, public LabelProtocol, public BlendProtocol {
 public:
  static LabelTTF* create();
  static LabelTTF* create(const std::string& text, const std::string& fontName, float fontSize,
                          const Size& dimensions = Size(), TextHAlignment hAlignment = TextHAlignment::CENTER,
                          TextVAlignment vAlignment = TextVAlignment::TOP);
  static LabelTTF* createWithFontDefinition(const std::string& text, const FontDefinition& definition);
  LabelTTF();
  bool initWithString(const std::string& text, const std::string& fontName, float fontSize,
                      const Size& dimensions = Size(), TextHAlignment hAlignment = TextHAlignment::LEFT,
                      TextVAlignment vAlignment = TextVAlignment::TOP);
  bool initWithStringAndTextDefinition(const std::string& text, const FontDefinition& definition);
  std::string getDescription() const override;

  // ---- Text and font ----
  void setString(const std::string& text) override;
  const std::string& getString() const override;
  void setFontName(const std::string& name);
  const std::string& getFontName() const;
  void setFontSize(float size);
  float getFontSize() const;
  void setTextDefinition(const FontDefinition& definition);
  FontDefinition getTextDefinition() const;

  // ---- Layout ----
  void setDimensions(const Size& dimensions);
  Size getDimensions() const;
  void setHorizontalAlignment(TextHAlignment alignment);
  TextHAlignment getHorizontalAlignment() const;
  void setVerticalAlignment(TextVAlignment alignment);
  TextVAlignment getVerticalAlignment() const;

  // ---- Look: what ends the shadow ends the stroke as well, and the other way round ----
  void enableShadow(const Size& offset, float opacity, float blur, bool update = true);
  void disableShadow(bool update = true);
  void enableStroke(const Color3B& color, float size, bool update = true);
  void disableStroke(bool update = true);
  void setFontFillColor(const Color3B& color, bool update = true);
  void setBlendFunc(const BlendFunc& value) override;
  const BlendFunc& getBlendFunc() const override;
  virtual void setFlippedX(bool flipped);  // around the lower left corner
  virtual void setFlippedY(bool flipped);

  // ---- Node ----
  const Size& getContentSize() const override;
  Rect getBoundingBox() const override;
  using Node::visit;
  void visit(Renderer* renderer, const Mat4& parentTransform, unsigned parentFlags) override;

 private:
  void refresh() const;

  RefPtr<Label> label;        // its child, which a game may take away
  bool contentDirty = false;  // the label may have another size by now
};

}  // namespace engine
