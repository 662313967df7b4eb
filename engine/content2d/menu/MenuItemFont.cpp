/*
 * Makes a label in a system font and leaves the rest to the label item. Each item copies the
 * shared default name and size when it is initialised, so later changes to the defaults don't
 * reach it. The setters of a single item store the value, pass it to the label and then refit the
 * item to it.
 */
#include "engine/content2d/menu/MenuItemFont.h"

#include "engine/foundation/base/make.h"
#include "engine/label/Label.h"

namespace engine {

namespace {

int defaultSize = 32;
std::string& defaultName() {
  static std::string name = "Marker Felt";
  return name;
}

}  // namespace

void MenuItemFont::setFontSize(int size) { defaultSize = size; }
int MenuItemFont::getFontSize() { return defaultSize; }
void MenuItemFont::setFontName(const std::string& name) { defaultName() = name; }
const std::string& MenuItemFont::getFontName() { return defaultName(); }

MenuItemFont* MenuItemFont::create(const std::string& text, const Callback& callback) {
  return make<MenuItemFont, &MenuItemFont::initWithString>(text, callback);
}

bool MenuItemFont::initWithString(const std::string& text, const Callback& callback) {
  fontName = defaultName();
  fontSize = defaultSize;
  return initWithLabel(Label::createWithSystemFont(text, fontName, float(fontSize)), callback);
}

// The label may have been replaced by a node of another kind.

void MenuItemFont::setFontSizeObj(int size) {
  // Stored before the label is checked, so the getter returns the last value asked for even if no
  // Label shows it.
  fontSize = size;
  auto* text = dynamic_cast<Label*>(getLabel());
  if (!text) return;
  text->setSystemFontSize(float(size));
  fitLabel();
}

void MenuItemFont::setFontNameObj(const std::string& name) {
  fontName = name;
  auto* text = dynamic_cast<Label*>(getLabel());
  if (!text) return;
  text->setSystemFontName(name);
  fitLabel();
}

}  // namespace engine
