#include "engine/ui/text/TextBMFont.h"

#include "engine/foundation/base/ObjectFactory.h"
#include "engine/foundation/base/make.h"
#include "engine/label/Label.h"

namespace engine::ui {

namespace {

const ObjectFactory::TInfo registration("TextBMFont", TextBMFont::createInstance);

}  // namespace

TextBMFont* TextBMFont::create() { return make<TextBMFont>(); }

TextBMFont* TextBMFont::create(const std::string& text, const std::string& fontFile) {
  TextBMFont* widget = create();
  widget->setString(text);
  widget->setFntFile(fontFile);
  return widget;
}

void TextBMFont::setFntFile(const std::string& fontFile) {
  if (fontFile.empty()) return;
  fntFileName = fontFile;
  labelRenderer->setBMFontFilePath(fontFile);
  showString();
}

void TextBMFont::setString(const std::string& text) {
  if (text == labelRenderer->getString()) return;
  stringValue = text;
  if (!fntFileName.empty()) showString();
}

void TextBMFont::showString() {
  labelRenderer->setString(stringValue);
  labelChanged();
}

void TextBMFont::copyOwnProperties(Widget* widget) {
  auto* model = dynamic_cast<TextBMFont*>(widget);
  if (!model) return;
  setString(model->stringValue);
  setFntFile(model->fntFileName);
}

}  // namespace engine::ui
