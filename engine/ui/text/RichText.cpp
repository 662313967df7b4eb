#include "engine/ui/text/RichText.h"

#include <algorithm>
#include <limits>

#include "engine/foundation/base/make.h"
#include "engine/foundation/base/numbers.h"
#include "engine/foundation/base/tellMistake.h"
#include "engine/foundation/text/StringUtils.h"
#include "engine/label/Label.h"
#include "engine/scene/sprite/Sprite.h"
#include "engine/ui/Helper.h"
#include "engine/ui/text/WidgetFont.h"

namespace engine::ui {

namespace {

// Null when it can't be made.
Node* createRenderer(const RichElement& element) {
  if (element.type == RichElement::Type::CUSTOM) return static_cast<const RichElementCustomNode&>(element).customNode;
  if (element.type == RichElement::Type::IMAGE) {
    const auto& image = static_cast<const RichElementImage&>(element);
    const OnBehalfOf script(image.askedBy);
    return Sprite::create(image.filePath);
  }
  const auto& text = static_cast<const RichElementText&>(element);
  return WidgetFont::createLabel(text.text, text.fontName, text.fontSize);
}

Node* tinted(Node* renderer, const RichElement& element) {
  if (!renderer) return nullptr;
  renderer->setColor(element.color);
  renderer->setOpacity(element.opacity);
  return renderer;
}

// Deals renderers out to lines of one width.
class LineFiller {
 public:
  explicit LineFiller(float width) : width(width) { startNewLine(); }

  void addNode(Node* renderer) {
    if (!renderer) return;
    const float needed = renderer->getContentSize().width;
    if (needed > leftSpaceWidth) startNewLine();
    append(renderer);
  }

  void addText(const RichElementText& element) {
    // A system font's label is one texture, which has a greatest width: a long text is measured piece by piece.
    const int longest = std::max(toInt(8192 / std::max(element.fontSize, 1.0f)), 1);
    const int length = StringUtils::countUtf8Characters(element.text);
    int done = 0;
    auto labelOf = [&](int count) {
      const std::string text = Helper::getSubStringOfUTF8String(element.text, std::size_t(done), std::size_t(count));
      return tinted(WidgetFont::createLabel(text, element.fontName, element.fontSize), element);
    };
    while (done < length) {
      const int count = std::min(length - done, longest);
      const RefPtr<Node> label = labelOf(count);
      if (!label) return;
      const float needed = label->getContentSize().width;
      if (needed <= leftSpaceWidth) {
        append(label);
        done += count;
        continue;
      }
      const int fitting = needed > 0 ? toInt(float(count) * ((leftSpaceWidth - needed) / needed + 1)) : 0;
      const int keep = std::clamp(fitting, lines.back().empty() ? 1 : 0, count);  // each line takes something
      if (Node* head = keep ? labelOf(keep) : nullptr) append(head);
      done += keep;
      if (done < length) startNewLine();
    }
  }

  std::vector<Vector<Node*>> lines;

 private:
  void startNewLine() {
    lines.emplace_back();
    leftSpaceWidth = width;
  }
  void append(Node* renderer) {
    lines.back().pushBack(renderer);
    leftSpaceWidth -= renderer->getContentSize().width;
  }

  float width;
  float leftSpaceWidth = 0;
};

}  // namespace

RichText* RichText::create() { return make<RichText>(); }

// ---- Elements ----

void RichText::insertElement(RichElement* element, int index) {
  if (!element || index < 0 || index > std::ssize(richElements)) return;
  richElements.insert(richElements.begin() + index, element);
  formatLater();
}

void RichText::removeElement(int index) {
  if (index < 0 || index >= std::ssize(richElements)) return;
  richElements.erase(richElements.begin() + index);
  formatLater();
}

void RichText::removeElement(RichElement* element) {
  removeElement(int(std::ranges::find(richElements, element, &RefPtr<RichElement>::get) - richElements.begin()));
}

// ---- Lines ----

void RichText::formatLater() {
  formatTextDirty = true;
  wake();
}

void RichText::formatText() {
  if (!std::exchange(formatTextDirty, false)) return;
  // The handlers of custom nodes run below. They may remove the widget or all its screen, whose visits go on
  // afterwards.
  for (Node* node = this; node; node = node->getParent()) {
    node->retain();
    node->autorelease();
  }
  rendererContainer->removeAllChildren();
  LineFiller filler(ignoreSize ? std::numeric_limits<float>::infinity() : customSize.width);
  for (const RichElement* element : richElements) {
    if (ignoreSize)
      filler.addNode(tinted(createRenderer(*element), *element));
    else if (element->type == RichElement::Type::TEXT)
      filler.addText(static_cast<const RichElementText&>(*element));
    else
      filler.addNode(createRenderer(*element));
  }
  arrangeLines(filler.lines);
}

void RichText::arrangeLines(const std::vector<Vector<Node*>>& lines) {
  float y = customSize.height;
  Size lineSize;
  for (const Vector<Node*>& line : lines) {
    lineSize = Size();
    for (Node* renderer : line) lineSize.height = std::max(lineSize.height, renderer->getContentSize().height);
    y = ignoreSize ? 0 : y - lineSize.height - verticalSpace;
    for (Node* renderer : line) {
      renderer->setAnchorPoint({0, 0});
      renderer->setPosition(Vec2(lineSize.width, y));
      renderer->setCameraMask(cameraMask);
      rendererContainer->addChild(renderer, 1);
      lineSize.width += renderer->getContentSize().width;
    }
  }
  rendererContainer->setContentSize(ignoreSize ? lineSize : customSize);
  adaptContentSizeToRenderer(getVirtualRendererSize());
  rendererContainer->setPosition(contentSize.width / 2, contentSize.height / 2);
}

// ---- Widget ----

void RichText::ignoreContentAdaptWithSize(bool ignore) {
  if (ignoreSize == ignore) return;
  formatLater();
  Widget::ignoreContentAdaptWithSize(ignore);
}

void RichText::createRenderers() {
  rendererContainer = Node::create();
  rendererContainer->setAnchorPoint({0.5f, 0.5f});
  addProtectedChild(rendererContainer, 0, -1);
}

void RichText::copyOwnProperties(Widget* widget) {
  auto* model = dynamic_cast<RichText*>(widget);
  if (!model || std::exchange(model->beingCopied, true)) return;
  verticalSpace = model->verticalSpace;
  for (RichElement* element : model->richElements) {
    auto* custom = dynamic_cast<RichElementCustomNode*>(element);
    if (!custom)
      pushBackElement(element);
    else if (auto* inner = dynamic_cast<Widget*>(custom->customNode.get()))  // a node can't stand in two places
      pushBackElement(RichElementCustomNode::create(custom->tag, custom->color, custom->opacity, inner->clone()));
  }
  model->beingCopied = false;
  if (!model->formatTextDirty) formatText();  // it has the model's size at once
}

}  // namespace engine::ui
