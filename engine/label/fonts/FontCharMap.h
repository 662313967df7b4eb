// A character map: letters in equal cells of one picture, row by row from a first character.
#pragma once
#include "engine/label/fonts/Font.h"

namespace engine {

class Texture2D;

// What a character map's property list tells; nothing when it can't be read, which is logged.
struct CharMapFile {
  explicit CharMapFile(const std::string& plistFile);

  std::string image;                  // full path
  int itemWidth = 0, itemHeight = 0;  // points
  int firstCharacter = 0;
};

class FontCharMap : public Font {
 public:
  // Null when there is no picture or a cell has no size. Sizes are in points.
  static RefPtr<FontCharMap> create(const std::string& plistFile);
  static RefPtr<FontCharMap> create(Texture2D* texture, int itemWidth, int itemHeight, int firstCharacter);
  static RefPtr<FontCharMap> create(const std::string& imageFile, int itemWidth, int itemHeight, int firstCharacter);
  ~FontCharMap() override;

  RefPtr<FontAtlas> createFontAtlas() override;
  std::vector<int> getHorizontalKerningForTextUTF16(const std::u16string& text) const override;

 private:
  FontCharMap(Texture2D* texture, int itemWidth, int itemHeight, int firstCharacter);

  RefPtr<Texture2D> texture;
  int itemWidth, itemHeight, firstCharacter;
};

}  // namespace engine
