#include "engine/ui/text/RichElement.h"

#include "engine/foundation/base/make.h"
#include "engine/foundation/base/tellMistake.h"

namespace engine::ui {

bool RichElement::init(int newTag, const Color3B& newColor, std::uint8_t newOpacity) {
  tag = newTag;
  color = newColor;
  opacity = newOpacity;
  return true;
}

RichElementText* RichElementText::create(int tag, const Color3B& color, std::uint8_t opacity, const std::string& text,
                                         const std::string& fontName, float fontSize) {
  return make<RichElementText>(tag, color, opacity, text, fontName, fontSize);
}

bool RichElementText::init(int newTag, const Color3B& newColor, std::uint8_t newOpacity, const std::string& newText,
                           const std::string& font, float size) {
  text = newText;
  fontName = font;
  fontSize = size;
  return RichElement::init(newTag, newColor, newOpacity);
}

RichElementImage* RichElementImage::create(int tag, const Color3B& color, std::uint8_t opacity,
                                           const std::string& filePath) {
  return make<RichElementImage>(tag, color, opacity, filePath);
}

bool RichElementImage::init(int newTag, const Color3B& newColor, std::uint8_t newOpacity, const std::string& file) {
  filePath = file;
  askedBy = callingLine();
  return RichElement::init(newTag, newColor, newOpacity);
}

RichElementCustomNode* RichElementCustomNode::create(int tag, const Color3B& color, std::uint8_t opacity, Node* node) {
  return make<RichElementCustomNode>(tag, color, opacity, node);
}

bool RichElementCustomNode::init(int newTag, const Color3B& newColor, std::uint8_t newOpacity, Node* node) {
  customNode = node;
  return node && RichElement::init(newTag, newColor, newOpacity);
}

}  // namespace engine::ui
