#include "engine/label/LabelTTF.h"

#include "engine/foundation/base/make.h"
#include "engine/foundation/base/numbers.h"
#include "engine/foundation/text/StringUtils.h"
#include "engine/label/Label.h"

namespace engine {

LabelTTF* LabelTTF::create() { return make<LabelTTF>(); }

LabelTTF* LabelTTF::create(const std::string& text, const std::string& fontName, float fontSize, const Size& dimensions,
                           TextHAlignment hAlignment, TextVAlignment vAlignment) {
  return make<LabelTTF, &LabelTTF::initWithString>(text, fontName, fontSize, dimensions, hAlignment, vAlignment);
}

LabelTTF* LabelTTF::createWithFontDefinition(const std::string& text, const FontDefinition& definition) {
  return make<LabelTTF, &LabelTTF::initWithStringAndTextDefinition>(text, definition);
}

LabelTTF::LabelTTF() : label(Label::create()) {
  label->setAnchorPoint({0, 0});
  Node::addChild(label);
  setAnchorPoint({0.5f, 0.5f});
  setCascadeColorEnabled(true);
  setCascadeOpacityEnabled(true);
}

bool LabelTTF::initWithString(const std::string& text, const std::string& fontName, float fontSize,
                              const Size& dimensions, TextHAlignment hAlignment, TextVAlignment vAlignment) {
  label->setString(text);
  label->setSystemFontSize(fontSize);
  label->setAlignment(hAlignment, vAlignment);
  label->setSystemFontName(fontName);
  setDimensions(dimensions);
  return true;
}

bool LabelTTF::initWithStringAndTextDefinition(const std::string& text, const FontDefinition& definition) {
  setTextDefinition(definition);
  setString(text);
  return true;
}

std::string LabelTTF::getDescription() const {
  return StringUtils::format("<LabelTTF | FontName = %s, FontSize = %f, Label = '%s'>", getFontName().c_str(),
                             getFontSize(), getString().c_str());
}

// ---- Text and font ----

void LabelTTF::setString(const std::string& text) {
  label->setString(text);
  contentDirty = true;
}
const std::string& LabelTTF::getString() const { return label->getString(); }

void LabelTTF::setFontName(const std::string& name) {
  label->setSystemFontName(name);
  contentDirty = true;
}
const std::string& LabelTTF::getFontName() const { return label->getSystemFontName(); }

void LabelTTF::setFontSize(float size) {
  label->setSystemFontSize(size);
  contentDirty = true;
}
float LabelTTF::getFontSize() const { return label->getSystemFontSize(); }

void LabelTTF::setTextDefinition(const FontDefinition& definition) {
  label->setFontDefinition(definition);
  contentDirty = true;
}
FontDefinition LabelTTF::getTextDefinition() const { return label->getFontDefinition(); }

// ---- Layout ----

void LabelTTF::setDimensions(const Size& dimensions) {
  label->setDimensions(toUint(dimensions.width), toUint(dimensions.height));
  contentDirty = true;
}
Size LabelTTF::getDimensions() const { return label->getDimensions(); }

void LabelTTF::setHorizontalAlignment(TextHAlignment alignment) {
  label->setHorizontalAlignment(alignment);
  contentDirty = true;
}
TextHAlignment LabelTTF::getHorizontalAlignment() const { return label->getHorizontalAlignment(); }

void LabelTTF::setVerticalAlignment(TextVAlignment alignment) {
  label->setVerticalAlignment(alignment);
  contentDirty = true;
}
TextVAlignment LabelTTF::getVerticalAlignment() const { return label->getVerticalAlignment(); }

// ---- Look ----

void LabelTTF::enableShadow(const Size& offset, float opacity, float blur, bool) {
  label->enableShadow({0, 0, 0, toByte(opacity * 255)}, offset, toInt(blur));
  contentDirty = true;
}

void LabelTTF::disableShadow(bool) {
  label->disableEffect();
  contentDirty = true;
}

void LabelTTF::enableStroke(const Color3B& color, float size, bool) {
  label->enableOutline(Color4B(color), toInt(size));
  contentDirty = true;
}

void LabelTTF::disableStroke(bool) { disableShadow(); }

void LabelTTF::setFontFillColor(const Color3B& color, bool) { label->setTextColor(Color4B(color)); }

void LabelTTF::setBlendFunc(const BlendFunc& value) { label->setBlendFunc(value); }
const BlendFunc& LabelTTF::getBlendFunc() const { return label->getBlendFunc(); }
void LabelTTF::setFlippedX(bool flipped) { label->setScaleX(flipped ? -1 : 1); }
void LabelTTF::setFlippedY(bool flipped) { label->setScaleY(flipped ? -1 : 1); }

// ---- Node ----

// Measuring lays the text out, so it waits until somebody asks.
void LabelTTF::refresh() const { const_cast<LabelTTF*>(this)->setContentSize(label->getContentSize()); }

const Size& LabelTTF::getContentSize() const {
  refresh();
  return contentSize;
}

Rect LabelTTF::getBoundingBox() const {
  refresh();
  return Node::getBoundingBox();
}

void LabelTTF::visit(Renderer* renderer, const Mat4& parentTransform, unsigned parentFlags) {
  if (contentDirty) refresh();
  contentDirty = false;
  Node::visit(renderer, parentTransform, parentFlags);
}

}  // namespace engine
