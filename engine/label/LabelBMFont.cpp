/*
 * Wraps a Label as a child node and hands it the text, font, wrapping, colour and blending. The
 * node's own size is a copy of the label's: setters that change the layout call refresh to take it
 * over, and getContentSize does so again at each reading. Opacity isn't forwarded but reaches the
 * label by cascading from this node.
 */
#include "engine/label/LabelBMFont.h"

#include "engine/foundation/base/make.h"
#include "engine/foundation/base/numbers.h"
#include "engine/foundation/base/tellMistake.h"
#include "engine/foundation/text/StringUtils.h"
#include "engine/label/Label.h"
#include "engine/label/fonts/FontAtlas.h"
#include "engine/label/fonts/FontAtlasCache.h"
#include "engine/scene/sprite/Sprite.h"

namespace engine {

LabelBMFont* LabelBMFont::create() { return make<LabelBMFont>(); }

LabelBMFont* LabelBMFont::create(const std::string& text, const std::string& fontFile, float width,
                                 TextHAlignment alignment, const Vec2& imageOffset) {
  return make<LabelBMFont, &LabelBMFont::initWithString>(text, fontFile, width, alignment, imageOffset);
}

// With its anchor at its lower left corner, the label covers the same area that this node reports
// as its size.
LabelBMFont::LabelBMFont() : label(Label::create()) {
  label->setAnchorPoint({0, 0});
  Node::addChild(label);
  setAnchorPoint({0.5f, 0.5f});
  setCascadeOpacityEnabled(true);
}

bool LabelBMFont::initWithString(const std::string& text, const std::string& fontFile, float width,
                                 TextHAlignment alignment, const Vec2& imageOffset) {
  // The font comes first: when it fails, text, width and alignment are left alone. setString comes
  // last, so that its refresh measures the label with all settings in place.
  if (!label->setBMFontFilePath(fontFile, imageOffset)) return false;
  fntFile = fontFile;
  label->setMaxLineWidth(toUint(width));
  label->setAlignment(alignment);
  setString(text);
  return true;
}

std::string LabelBMFont::getDescription() const {
  return StringUtils::format("<LabelBMFont | Tag = %d, Label = '%s'>", tag, getString().c_str());
}

void LabelBMFont::setString(const std::string& text) {
  label->setString(text);
  refresh();
}
const std::string& LabelBMFont::getString() const { return label->getString(); }

void LabelBMFont::setFntFile(const std::string& fontFile, const Vec2& imageOffset) {
  if (fntFile == fontFile) return;
  // Asked first: a label whose font can't be used loses its former one.
  RefPtr<FontAtlas> atlas = FontAtlasCache::getFontAtlasFNT(fontFile, imageOffset);
  if (!atlas) return tellMistake("LabelBMFont: the font \"" + fontFile + "\" can't be used");
  // The new size is taken over when getContentSize is next called.
  label->setBMFontFilePath(fontFile, imageOffset);
  fntFile = fontFile;
}

void LabelBMFont::setAlignment(TextHAlignment alignment) {
  label->setAlignment(alignment);
  refresh();
}

void LabelBMFont::setWidth(float width) {
  label->setMaxLineWidth(toUint(width));
  refresh();
}

void LabelBMFont::setLineBreakWithoutSpace(bool anywhere) {
  label->setLineBreakWithoutSpace(anywhere);
  refresh();
}

Sprite* LabelBMFont::getLetter(int index) { return label->getLetter(index); }
void LabelBMFont::setBlendFunc(const BlendFunc& value) { label->setBlendFunc(value); }
const BlendFunc& LabelBMFont::getBlendFunc() const { return label->getBlendFunc(); }

// ---- Node ----

Node* LabelBMFont::getChildByTag(int index) const { return label->getLetter(index); }
// Only the label is coloured; this node's own colour stays as it was, so getColor has to ask the
// label.
void LabelBMFont::setColor(const Color3B& color) { label->setColor(color); }
const Color3B& LabelBMFont::getColor() const { return label->getColor(); }

void LabelBMFont::setOpacityModifyRGB(bool modify) {
  // The label is set by itself because the game may have taken it out of the children; the loop
  // reaches those that were added.
  label->setOpacityModifyRGB(modify);
  for (Node* child : getChildren()) child->setOpacityModifyRGB(modify);
}
bool LabelBMFont::isOpacityModifyRGB() const { return label->isOpacityModifyRGB(); }

// The cast is there because getContentSize is const but has to store the size it finds.
void LabelBMFont::refresh() const { const_cast<LabelBMFont*>(this)->setContentSize(label->getContentSize()); }

const Size& LabelBMFont::getContentSize() const {
  refresh();
  return contentSize;
}

}  // namespace engine
