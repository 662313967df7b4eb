// Labels that ask for the same font get the same atlas. It lives as long as one of them keeps it; the cache itself
// keeps none.
#pragma once
#include <string>

#include "engine/foundation/base/RefPtr.h"
#include "engine/foundation/math/Vec2.h"

namespace engine {

class FontAtlas;
class Texture2D;
struct TTFConfig;

class FontAtlasCache {
 public:
  // Distance fields are drawn once, at this size in points, and scaled by the label.
  static int distanceFieldFontSize();

  // Null when the font can't be used; the next request tries again.
  static RefPtr<FontAtlas> getFontAtlasTTF(const TTFConfig& config);
  static RefPtr<FontAtlas> getFontAtlasFNT(const std::string& fontFile, const Vec2& imageOffset = Vec2());
  static RefPtr<FontAtlas> getFontAtlasCharMap(const std::string& plistFile);
  static RefPtr<FontAtlas> getFontAtlasCharMap(Texture2D* texture, int itemWidth, int itemHeight, int firstCharacter);
  static RefPtr<FontAtlas> getFontAtlasCharMap(const std::string& imageFile, int itemWidth, int itemHeight,
                                               int firstCharacter);
  static void purgeCachedData();  // each atlas keeps one page and starts anew
};

}  // namespace engine
