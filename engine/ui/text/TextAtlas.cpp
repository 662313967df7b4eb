#include "engine/ui/text/TextAtlas.h"

#include "engine/foundation/base/ObjectFactory.h"
#include "engine/foundation/base/make.h"
#include "engine/label/Label.h"

namespace engine::ui {

namespace {

const ObjectFactory::TInfo registration("TextAtlas", TextAtlas::createInstance);

}  // namespace

TextAtlas* TextAtlas::create() { return make<TextAtlas>(); }

TextAtlas* TextAtlas::create(const std::string& text, const std::string& imageFile, int itemWidth, int itemHeight,
                             const std::string& firstCharacter) {
  TextAtlas* widget = create();
  widget->setProperty(text, imageFile, itemWidth, itemHeight, firstCharacter);
  return widget;
}

void TextAtlas::setProperty(const std::string& text, const std::string& imageFile, int width, int height,
                            const std::string& firstCharacter) {
  charMapFileName = imageFile;
  itemWidth = width;
  itemHeight = height;
  startCharMap = firstCharacter;
  labelRenderer->setCharMap(imageFile, width, height, static_cast<signed char>(firstCharacter[0]));  // 0 when empty
  labelRenderer->setString(text);
  labelChanged();
}

void TextAtlas::setString(const std::string& text) {
  if (text == getString()) return;
  labelRenderer->setString(text);
  labelChanged();
}

const std::string& TextAtlas::getString() const { return labelRenderer->getString(); }

void TextAtlas::copyOwnProperties(Widget* widget) {
  auto* model = dynamic_cast<TextAtlas*>(widget);
  if (!model) return;
  if (model->charMapFileName.empty()) return setString(model->getString());
  setProperty(model->getString(), model->charMapFileName, model->itemWidth, model->itemHeight, model->startCharMap);
}

}  // namespace engine::ui
