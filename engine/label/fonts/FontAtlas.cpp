#include "engine/label/fonts/FontAtlas.h"

#include <algorithm>

#include "engine/director/Director.h"
#include "engine/events/EventDispatcher.h"
#include "engine/label/fonts/FontFreeType.h"
#include "engine/label/fonts/distanceMap.h"
#include "engine/renderer/texture/Texture2D.h"

namespace engine {

FontAtlas::FontAtlas(Font* font) : font(font), trueType(dynamic_cast<FontFreeType*>(font)) {
  if (!trueType) return;
  commonLineHeight = float(trueType->getFontMaxHeight() + 2 * trueType->getOutlineSize());
  addPage();
}

FontAtlas::~FontAtlas() = default;

// ---- Letters ----

void FontAtlas::addLetterDefinition(const FontLetterDefinition& definition) {
  letterDefinitions[definition.letterCharUTF16] = definition;
}

const FontLetterDefinition* FontAtlas::getLetterDefinitionForChar(char16_t letter) const {
  auto found = letterDefinitions.find(letter);
  return found == letterDefinitions.end() ? nullptr : &found->second;
}

void FontAtlas::prepareLetterDefinitions(const std::u16string& text) {
  if (!trueType) return;
  float scale = Director::getInstance()->getContentScaleFactor();
  int ascender = trueType->getFontAscender(), descender = int(commonLineHeight) - ascender;
  int spread = trueType->isDistanceFieldEnabled() ? FontFreeType::DISTANCE_SPREAD : 0;
  int bytesPerPixel = trueType->getOutlineSize() ? 2 : 1;
  for (char16_t letter : text) {
    if (letterDefinitions.contains(letter)) continue;
    FontLetterDefinition definition;
    definition.letterCharUTF16 = letter;
    GlyphBitmap glyph;
    if (trueType->getGlyphBitmap(letter, glyph)) {
      bool blank = !glyph.width || !glyph.height;
      definition.validDefinition = !blank || glyph.advance;
      definition.xAdvance = glyph.advance;
      if (!blank) {
        if (spread) glyph.pixels = makeDistanceMap(glyph.pixels, glyph.width, glyph.height, spread);
        int width = glyph.width + 2 * spread, height = glyph.height + 2 * spread;
        definition.offsetX = float(glyph.left + spread);
        definition.offsetY = float(ascender - glyph.top - spread);
        definition.clipBottom = descender - (height - glyph.top + spread);
        // A letter that is larger than a page loses what sticks out.
        int shownWidth = std::min(width, PAGE_SIZE), shownHeight = std::min(height, PAGE_SIZE);
        Place place = findPlace(shownWidth, shownHeight);
        for (int y = 0; y < shownHeight; ++y)
          std::copy_n(&glyph.pixels[std::size_t(y * width * bytesPerPixel)], shownWidth * bytesPerPixel,
                      &pixels[std::size_t(((place.y + y) * PAGE_SIZE + place.x) * bytesPerPixel)]);
        definition.textureID = int(pages.size()) - 1;
        definition.U = float(place.x) / scale;
        definition.V = float(place.y) / scale;
        definition.width = float(shownWidth) / scale;
        definition.height = float(shownHeight) / scale;
      }
    }
    addLetterDefinition(definition);
  }
  uploadRows();
}

// ---- Pages ----

Texture2D* FontAtlas::getTexture(int page) const {
  return page >= 0 && page < int(pages.size()) ? pages[std::size_t(page)].get() : nullptr;
}

void FontAtlas::addTexture(Texture2D* texture) { pages.emplace_back(texture); }

void FontAtlas::addTexture(Texture2D* texture, int page) {
  if (page < 0 || trueType) return;
  pages.resize(std::max(pages.size(), std::size_t(page) + 1));
  pages[std::size_t(page)] = texture;
}

int FontAtlas::lineHeight() const { return std::min(int(commonLineHeight), PAGE_SIZE); }

// Letters stand in rows, a pixel apart so that none shows at the edge of its neighbour.
FontAtlas::Place FontAtlas::findPlace(int width, int height) {
  if (next.x + width > PAGE_SIZE) {
    next = {0, next.y + rowHeight};
    rowHeight = lineHeight();
  }
  rowHeight = std::max(rowHeight, std::min(height + 1, PAGE_SIZE));
  if (next.y + rowHeight > PAGE_SIZE) {
    uploadRows();
    addPage();
    rowHeight = std::max(lineHeight(), std::min(height + 1, PAGE_SIZE));
  }
  Place place = next;
  next.x += width + 1;
  firstChangedRow = std::min(firstChangedRow, place.y);
  endOfChangedRows = std::max(endOfChangedRows, std::min(place.y + height + 1, PAGE_SIZE));
  return place;
}

void FontAtlas::addPage() {
  bool outlined = trueType->getOutlineSize() > 0;
  pixels.assign(std::size_t(PAGE_SIZE * PAGE_SIZE * (outlined ? 2 : 1)), 0);
  next = {0, 0};
  rowHeight = lineHeight();
  auto texture = RefPtr<Texture2D>::adopt(new Texture2D);
  texture->initWithData(pixels.data(), std::ptrdiff_t(pixels.size()), outlined ? PixelFormat::AI88 : PixelFormat::A8,
                        PAGE_SIZE, PAGE_SIZE);
  addTexture(texture);
}

void FontAtlas::uploadRows() {
  if (firstChangedRow < endOfChangedRows) {
    std::size_t rowSize = pixels.size() / PAGE_SIZE;
    pages.back()->updateWithData(&pixels[std::size_t(firstChangedRow) * rowSize], 0, firstChangedRow, PAGE_SIZE,
                                 endOfChangedRows - firstChangedRow);
  }
  firstChangedRow = PAGE_SIZE;
  endOfChangedRows = 0;
}

void FontAtlas::purgeTexturesAtlas() {
  if (!trueType || pages.size() < 2) return;
  pages.resize(1);
  letterDefinitions.clear();
  std::ranges::fill(pixels, 0);
  next = {0, 0};
  rowHeight = lineHeight();
  ++generation;
  Director::getInstance()->getEventDispatcher()->dispatchCustomEvent("__cc_FontAtlasPurgeTextures", this);
}

}  // namespace engine
