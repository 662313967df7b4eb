// A TrueType font at one size: draws single letters for a FontAtlas, plain, with an outline or as a distance field.
#pragma once
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "engine/label/fonts/Font.h"

struct FT_FaceRec_;
struct FT_StrokerRec_;

namespace engine {

// A letter as it goes into the atlas. In pixels.
struct GlyphBitmap {
  int width = 0, height = 0;         // 0 for a blank
  std::vector<std::uint8_t> pixels;  // coverage; with an outline two bytes each: outline, letter
  int left = 0, top = 0;             // of the letter from the pen on the baseline, upwards
  int advance = 0;
};

class FontFreeType : public Font {
 public:
  static constexpr int DISTANCE_SPREAD = 3;  // pixels that a distance field reaches around a letter

  // Null for a file that is no font.
  static RefPtr<FontFreeType> create(const TTFConfig& config);
  ~FontFreeType() override;

  RefPtr<FontAtlas> createFontAtlas() override;
  std::vector<int> getHorizontalKerningForTextUTF16(const std::u16string& text) const override;
  int getFontMaxHeight() const;  // pixels, as all below
  int getFontAscender() const;
  int getOutlineSize() const { return outlineSize; }
  bool isDistanceFieldEnabled() const { return distanceFieldEnabled; }

  // False when the font lacks the letter.
  bool getGlyphBitmap(char16_t letter, GlyphBitmap& glyph) const;

 private:
  struct Library;
  struct File;
  FontFreeType() = default;
  bool open(const TTFConfig& config);
  bool addOutline(GlyphBitmap& glyph) const;

  // The library and the file's bytes live as long as the last font that uses them.
  std::shared_ptr<Library> library;
  std::shared_ptr<File> file;
  FT_FaceRec_* face = nullptr;
  FT_StrokerRec_* stroker = nullptr;  // null without an outline
  bool distanceFieldEnabled = false;
  int outlineSize = 0;
};

}  // namespace engine
