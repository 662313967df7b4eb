#include "engine/label/fonts/FontCharMap.h"

#include <algorithm>
#include <cstdint>

#include "engine/director/Director.h"
#include "engine/foundation/base/numbers.h"
#include "engine/foundation/base/tellMistake.h"
#include "engine/label/fonts/FontAtlas.h"
#include "engine/platform/files/FileUtils.h"
#include "engine/renderer/texture/Texture2D.h"
#include "engine/renderer/texture/TextureCache.h"

namespace engine {

CharMapFile::CharMapFile(const std::string& plistFile) {
  std::string path = FileUtils::getInstance()->fullPathForFilename(plistFile);
  ValueMap values = FileUtils::getInstance()->getValueMapFromFile(path);
  if (values.empty()) {
    tellMistake("FontCharMap: \"" + plistFile + "\" is missing or no character map");
    return;
  }
  float scale = Director::getInstance()->getContentScaleFactor();
  image = path.substr(0, path.rfind('/'));
  image += '/' + values["textureFilename"].asString();
  itemWidth = toInt(float(values["itemWidth"].asInt()) / scale);
  itemHeight = toInt(float(values["itemHeight"].asInt()) / scale);
  firstCharacter = values["firstChar"].asInt();
}

RefPtr<FontCharMap> FontCharMap::create(const std::string& plistFile) {
  CharMapFile file(plistFile);
  if (file.image.empty()) return nullptr;
  return create(file.image, file.itemWidth, file.itemHeight, file.firstCharacter);
}

RefPtr<FontCharMap> FontCharMap::create(const std::string& imageFile, int itemWidth, int itemHeight,
                                        int firstCharacter) {
  return create(Director::getInstance()->getTextureCache()->addImage(imageFile), itemWidth, itemHeight, firstCharacter);
}

RefPtr<FontCharMap> FontCharMap::create(Texture2D* texture, int itemWidth, int itemHeight, int firstCharacter) {
  if (!texture || itemWidth <= 0 || itemHeight <= 0) return nullptr;
  return RefPtr<FontCharMap>::adopt(new FontCharMap(texture, itemWidth, itemHeight, firstCharacter));
}

FontCharMap::FontCharMap(Texture2D* texture, int itemWidth, int itemHeight, int firstCharacter)
    : texture(texture), itemWidth(itemWidth), itemHeight(itemHeight), firstCharacter(firstCharacter) {}

FontCharMap::~FontCharMap() = default;

RefPtr<FontAtlas> FontCharMap::createFontAtlas() {
  float scale = Director::getInstance()->getContentScaleFactor();
  auto atlas = RefPtr<FontAtlas>::adopt(new FontAtlas(this));
  atlas->setCommonLineHeight(float(itemHeight) * scale);
  Size size = texture->getContentSize();
  int columns = toInt(size.width / float(itemWidth)), rows = toInt(size.height / float(itemHeight));
  const int cells = int(std::min<std::int64_t>(std::int64_t(rows) * columns, 0x10000));
  for (int cell = 0; cell < cells; ++cell)
    atlas->addLetterDefinition({.letterCharUTF16 = char16_t(unsigned(firstCharacter) + unsigned(cell)),
                                .U = float(itemWidth) * float(cell % columns),
                                .V = float(itemHeight) * float(cell / columns),
                                .width = float(itemWidth),
                                .height = float(itemHeight),
                                .validDefinition = true,
                                .xAdvance = toInt(float(itemWidth) * scale)});
  atlas->addTexture(texture);
  return atlas;
}

std::vector<int> FontCharMap::getHorizontalKerningForTextUTF16(const std::u16string& text) const {
  return std::vector<int>(text.size());
}

}  // namespace engine
