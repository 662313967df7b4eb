// The letters of one font as textures ("pages"), with the place and the measures of each. Labels of the same font share
// it: see FontAtlasCache. TrueType letters are drawn when a text first needs them; the other fonts bring all of theirs.
#pragma once
#include <cstdint>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/foundation/base/Ref.h"
#include "engine/foundation/base/RefPtr.h"

namespace engine {

class Font;
class FontFreeType;
class Texture2D;

struct FontLetterDefinition {
  char16_t letterCharUTF16 = 0;
  float U = 0, V = 0;              // upper left corner in the page, in points
  float width = 0, height = 0;     // points
  float offsetX = 0, offsetY = 0;  // font pixels from the pen on the line's upper edge, y downwards
  int textureID = 0;               // page
  bool validDefinition = false;    // the font has this letter
  int xAdvance = 0;                // font pixels
  int clipBottom = 0;              // font pixels between the letter's lower edge and the line's
};

class FontAtlas : public Ref {
 public:
  static constexpr int PAGE_SIZE = 512;  // pixels, of the pages that are filled letter by letter

  explicit FontAtlas(Font* font);
  ~FontAtlas() override;

  Font* getFont() const { return font; }
  float getCommonLineHeight() const { return commonLineHeight; }  // font pixels
  void setCommonLineHeight(float height) { commonLineHeight = height; }

  // ---- Letters ----
  void addLetterDefinition(const FontLetterDefinition& definition);  // replaces the one of that letter
  const FontLetterDefinition* getLetterDefinitionForChar(char16_t letter) const;
  void prepareLetterDefinitions(const std::u16string& text);  // draws what is missing

  // ---- Pages ----
  const std::vector<RefPtr<Texture2D>>& getTextures() const { return pages; }
  Texture2D* getTexture(int page) const;          // null when there is none
  void addTexture(Texture2D* texture);            // behind the others
  void addTexture(Texture2D* texture, int page);  // in place of that one; not for the pages of a TrueType font
  // Starts anew with one page. Texts on it must be laid out again: the generation tells them.
  void purgeTexturesAtlas();
  unsigned getGeneration() const { return generation; }

 private:
  struct Place {
    int x, y;
  };
  int lineHeight() const;  // pixels, at most a page
  Place findPlace(int width, int height);
  void addPage();
  void uploadRows();

  RefPtr<Font> font;
  FontFreeType* trueType;  // the font, when letters are drawn on demand
  std::vector<RefPtr<Texture2D>> pages;
  std::unordered_map<char16_t, FontLetterDefinition> letterDefinitions;
  float commonLineHeight = 0;
  unsigned generation = 0;

  // ---- The page that is being filled: the last one ----
  std::vector<std::uint8_t> pixels;
  Place next = {0, 0};
  int rowHeight = 0;
  int firstChangedRow = PAGE_SIZE, endOfChangedRows = 0;  // not yet in the texture
};

}  // namespace engine
