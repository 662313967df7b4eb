/*
 * Shows text as a row of equal cells cut from one picture, one quad for each byte. The create
 * functions with a text end in the initWithString that takes a texture, which prepares the atlas
 * and hands the text to setString. That makes room, has updateAtlasValues write the quads, then
 * sets the size and the number drawn. The quads hold the colour too, so a colour change writes
 * them again.
 */
#include "engine/label/LabelAtlas.h"

#include "engine/director/Director.h"
#include "engine/foundation/base/make.h"
#include "engine/foundation/math/Vertex.h"
#include "engine/foundation/text/StringUtils.h"
#include "engine/label/fonts/FontCharMap.h"
#include "engine/renderer/texture/Texture2D.h"
#include "engine/renderer/texture/TextureAtlas.h"
#include "engine/renderer/texture/TextureCache.h"

namespace engine {

// initWithString is overloaded, so its address alone would be ambiguous as a template argument;
// here the arguments choose.
constexpr auto withString = [](LabelAtlas* label, const auto&... arguments) {
  return label->initWithString(arguments...);
};

LabelAtlas* LabelAtlas::create() { return make<LabelAtlas>(); }

LabelAtlas* LabelAtlas::create(const std::string& text, const std::string& plistFile) {
  return make<LabelAtlas, withString>(text, plistFile);
}

LabelAtlas* LabelAtlas::create(const std::string& text, const std::string& imageFile, int itemWidth, int itemHeight,
                               int firstCharacter) {
  return make<LabelAtlas, withString>(text, imageFile, itemWidth, itemHeight, firstCharacter);
}

bool LabelAtlas::initWithString(const std::string& newText, const std::string& plistFile) {
  CharMapFile map(plistFile);
  return !map.image.empty() && initWithString(newText, map.image, map.itemWidth, map.itemHeight, map.firstCharacter);
}

bool LabelAtlas::initWithString(const std::string& newText, const std::string& imageFile, int width, int height,
                                int first) {
  return initWithString(newText, Director::getInstance()->getTextureCache()->addImage(imageFile), width, height, first);
}

bool LabelAtlas::initWithString(const std::string& newText, Texture2D* texture, int width, int height, int first) {
  if (!initWithTexture(texture, width, height, int(newText.size()))) return false;
  // Must be set before setString, which works out the cells from it.
  firstCharacter = first;
  setString(newText);
  return true;
}

std::string LabelAtlas::getDescription() const {
  return StringUtils::format("<LabelAtlas | Tag = %d, Label = '%s'>", tag, text.c_str());
}

void LabelAtlas::setString(const std::string& newText) {
  auto length = std::ptrdiff_t(newText.size());
  text = newText;
  if (!textureAtlas) return;
  // Room first, since a quad is written for each byte. A shorter text keeps the larger capacity.
  if (length > textureAtlas->getCapacity()) textureAtlas->resizeCapacity(length);
  updateAtlasValues();
  setContentSize({float(length) * float(itemWidth), float(itemHeight)});
  setQuadsToDraw(length);
}

void LabelAtlas::updateAtlasValues() {
  // Also guards the division by itemsPerRow below.
  if (!getTexture() || !itemsPerRow) return;
  Size texture = getTexture()->getContentSize(), item{float(itemWidth), float(itemHeight)};
  Color4B color = quadColor();
  for (std::size_t i = 0; i < text.size(); ++i) {
    // With first character 48 and 5 cells a row, byte 55 is cell 7: column 2, row 1. The cast
    // wraps bytes below the first, so 47 gives 255 and no cell is negative.
    int cell = std::uint8_t(text[i] - firstCharacter);
    Vec2 corner(float(cell % itemsPerRow) * item.width, float(cell / itemsPerRow) * item.height);
    auto quad = cellQuad({{float(i) * item.width, 0}, item}, {corner, item}, texture, color);
    textureAtlas->updateQuad(&quad, std::ptrdiff_t(i));
  }
}

// Begins with the colour that was set: the node's own may be multiplied by an opacity that has changed since.
Color4B LabelAtlas::quadColor() const {
  Color3B above = parent && parent->isCascadeColorEnabled() ? parent->getDisplayedColor() : Color3B::WHITE;
  auto channel = [this](int own, int parents) {
    // Rounds down at each division: an own 200 under a parent's 128 gives 100, and with
    // opacityModifyRGB at opacity 128 it gives 50.
    return std::uint8_t(own * parents / 255 * (opacityModifyRGB ? displayedOpacity : 255) / 255);
  };
  return {channel(colorUnmodified.r, above.r), channel(colorUnmodified.g, above.g), channel(colorUnmodified.b, above.b),
          displayedOpacity};
}

}  // namespace engine
