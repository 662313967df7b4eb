// A bitmap font's ".fnt" file, in its text or its binary form: where each letter stands in the font's picture.
#pragma once
#include <cstdint>
#include <map>
#include <span>
#include <string>
#include <vector>

#include "engine/foundation/base/Ref.h"
#include "engine/foundation/math/Geometry.h"

namespace engine {

struct BMFontDef {
  char16_t letter = 0;
  Rect rect;  // in the picture, from its upper left corner; in pixels, as all below
  int xOffset = 0, yOffset = 0, xAdvance = 0;
};

class BMFontConfiguration : public Ref {
 public:
  static BMFontConfiguration* create(const std::string& file);  // null for a file that is missing or empty

  const std::string& getAtlasName() const { return atlasName; }  // full path of the picture
  int getCommonHeight() const { return commonHeight; }
  const std::vector<BMFontDef>& getLetters() const { return letters; }
  int getKerning(char16_t first, char16_t second) const;

 private:
  bool parse(const std::string& file);
  void parseText(std::string_view text);
  void parseBinary(std::span<const std::uint8_t> bytes);
  void addLetter(std::uint32_t id, const BMFontDef& letter);
  void addKerning(std::uint32_t first, std::uint32_t second, int amount);

  std::string atlasName;
  bool hasOtherPages = false;  // letters in pictures besides that one
  int commonHeight = 0;
  std::vector<BMFontDef> letters;
  std::map<std::pair<char16_t, char16_t>, int> kernings;
};

// Fonts made from the same file share one. Null when it can't be used; the next call tries again.
BMFontConfiguration* loadBMFontConfiguration(const std::string& file);
void purgeBMFontConfigurationCache();

}  // namespace engine
