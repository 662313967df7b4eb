#include "engine/ui/text/WidgetFont.h"

#include "engine/foundation/base/numbers.h"
#include "engine/foundation/base/tellMistake.h"
#include "engine/label/Label.h"
#include "engine/platform/files/FileUtils.h"
#include "kit/text.h"

namespace engine::ui {

namespace {

bool isFontFile(const std::string& name) { return FileUtils::getInstance()->isFileExist(name); }

}  // namespace

Label* WidgetFont::createLabel(const std::string& text, const std::string& name, float size) {
  return isFontFile(name) ? Label::createWithTTF(text, name, size) : Label::createWithSystemFont(text, name, size);
}

void WidgetFont::setName(Label* label, const std::string& value) {
  name = value;
  trueType = isFontFile(name);
  hasName = true;
  hasSize |= trueType;  // a font file is always opened at this size
  apply(label);
}

void WidgetFont::setSize(Label* label, float value) {
  size = value;
  hasSize = true;
  apply(label);
}

int WidgetFont::getSize() const { return toInt(size); }

void WidgetFont::copy(Label* label, const WidgetFont& model) {
  *this = model;
  apply(label);
}

void WidgetFont::apply(Label* label) const {
  if (trueType) {
    TTFConfig config = label->getTTFConfig();
    config.fontFilePath = name;
    config.fontSize = getSize();
    if (label->setTTFConfig(config)) return;
  } else if (hasName) {
    label->setSystemFontName(name);
    if (label->getFontAtlas()) label->requestSystemFontRefresh();
  }
  if (hasSize) label->setSystemFontSize(size);
}

const std::string& checkFontName(const std::string& name) {
  // By its name alone the system finds a font of the game in any folder.
  if (kit::isFontFile(name) && !FileUtils::getInstance()->isFileExist(name) && !kit::hasFontFile(name))
    tellMistake("there is no font file " + name);
  return name;
}

}  // namespace engine::ui
