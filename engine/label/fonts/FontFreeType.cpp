/*
 * Opens a font file with FreeType and turns its letters into bytes of coverage. Fonts share one
 * library handle, and fonts of the same file share its bytes; both go when the last font lets go
 * of them. open must succeed before anything else is called, since the measures and letters read
 * the face without checking it. getGlyphBitmap renders a letter and, if there is a stroker, loads
 * it a second time as a shape for addOutline. FreeType counts in 64ths of a pixel, hence the
 * factors of 64 and the shifts by 6.
 */
#include "engine/label/fonts/FontFreeType.h"

#include <ft2build.h>

#include <algorithm>
#include <unordered_map>
#include FT_FREETYPE_H
#include FT_GLYPH_H
#include FT_MODULE_H
#include FT_OUTLINE_H
#include FT_STROKER_H

#include "engine/director/Director.h"
#include "engine/foundation/base/Data.h"
#include "engine/foundation/base/numbers.h"
#include "engine/foundation/base/tellMistake.h"
#include "engine/foundation/text/StringUtils.h"
#include "engine/label/fonts/FontAtlas.h"
#include "engine/label/fonts/TTFConfig.h"
#include "engine/label/fonts/distanceMap.h"
#include "engine/platform/files/FileUtils.h"

namespace engine {

// ---- What fonts share ----

struct FontFreeType::Library {
  // Stays null when FreeType can't start; open checks for that.
  FT_Library handle = nullptr;

  Library() {
    if (FT_Init_FreeType(&handle)) return;
    FT_UInt version = 35;  // hints letters to whole pixels in both directions
    FT_Property_Set(handle, "truetype", "interpreter-version", &version);
  }
  ~Library() {
    if (handle) FT_Done_FreeType(handle);
  }

  static std::shared_ptr<Library> get() {
    // A weak pointer doesn't keep the library open: it closes with its last font, and the next
    // font starts a new one.
    static std::weak_ptr<Library> open;
    std::shared_ptr<Library> library = open.lock();
    if (!library) open = library = std::make_shared<Library>();
    return library;
  }
};

struct FontFreeType::File {
  std::string name;
  Data bytes;

  static auto& all() {
    static auto* files = new std::unordered_map<std::string, std::weak_ptr<File>>;  // fonts may outlive static objects
    return *files;
  }
  // Removes the entry together with the file, so that get doesn't find an entry whose bytes are
  // gone.
  ~File() { all().erase(name); }

  static std::shared_ptr<File> get(const std::string& name) {
    if (auto found = all().find(name); found != all().end()) return found->second.lock();
    auto file = std::make_shared<File>();
    file->name = name;
    // A file that can't be read is entered too, with no bytes. The font then fails to open and
    // drops it, so a later attempt reads the file again.
    file->bytes = FileUtils::getInstance()->getDataFromFile(name);
    all()[name] = file;
    return file;
  }
};

namespace {

// Into bytes of coverage without gaps. Bitmaps that a font brings along may have a bit for each pixel.
void copyCoverage(const FT_Bitmap& bitmap, std::vector<std::uint8_t>& pixels) {
  pixels.resize(std::size_t(bitmap.width) * bitmap.rows);
  std::uint8_t* out = pixels.data();
  for (unsigned y = 0; y < bitmap.rows; ++y) {
    // Rows may be padded, so each one starts a pitch after the last, not a width. In a one-bit row
    // the highest bit comes first: pixel 10 is bit 0x20 of byte 1.
    const unsigned char* row = bitmap.buffer + std::ptrdiff_t(y) * bitmap.pitch;
    if (bitmap.pixel_mode == FT_PIXEL_MODE_MONO)
      for (unsigned x = 0; x < bitmap.width; ++x) *out++ = row[x / 8] & 0x80 >> x % 8 ? 255 : 0;
    else
      out = std::copy_n(row, bitmap.width, out);
  }
}

}  // namespace

// ---- Opening ----

RefPtr<FontFreeType> FontFreeType::create(const TTFConfig& config) {
  auto font = RefPtr<FontFreeType>::adopt(new FontFreeType);
  // A font that failed halfway is destroyed here; the destructor copes with a missing stroker or
  // face.
  if (!font->open(config)) font = nullptr;
  return font;
}

bool FontFreeType::open(const TTFConfig& config) {
  float scale = Director::getInstance()->getContentScaleFactor();
  float radius = float(config.outlineSize) * scale;
  // A page would hold no more than the corners of such letters.
  if (float(config.fontSize) * scale > 4 * FontAtlas::PAGE_SIZE || 2 * radius >= FontAtlas::PAGE_SIZE) {
    tellMistake("FontFreeType: size " + std::to_string(config.fontSize) + " with an outline of " +
                std::to_string(config.outlineSize) + " is too large for a font");
    return false;
  }
  library = Library::get();
  file = File::get(config.fontFilePath);
  // At 72 dots per inch a point is a pixel, so 12 points at scale 2 become 1536, which is 24
  // pixels.
  FT_F26Dot6 size = toInt(config.fontSize * 64.0 * scale);
  auto length = FT_Long(file->bytes.getSize());
  if (!length && !FileUtils::getInstance()->isFileExist(config.fontFilePath)) {
    tellMistake("there is no font file " + config.fontFilePath);
    return false;
  }
  // The order matters: the handle and the length are checked before a face is made, and the face
  // must exist before its character map and size are set. The face reads from the file's bytes
  // without copying them, so they have to stay in place as long as it does.
  if (!library->handle || !length || FT_New_Memory_Face(library->handle, file->bytes.getBytes(), length, 0, &face) ||
      FT_Select_Charmap(face, FT_ENCODING_UNICODE) || size <= 0 || FT_Set_Char_Size(face, size, size, 72, 72)) {
    tellMistake("FontFreeType: \"" + config.fontFilePath + "\" can't be used at size " +
                std::to_string(config.fontSize));
    return false;
  }
  distanceFieldEnabled = config.distanceFieldEnabled;
  setCurrentGlyphCollection(config.glyphs, config.customGlyphs.empty() ? nullptr : config.customGlyphs.c_str());
  if (config.outlineSize > 0) {
    outlineSize = toInt(radius);
    if (FT_Stroker_New(library->handle, &stroker)) return false;
    // The pen's radius is in 64ths of a pixel: an outline of 2 points at scale 1.5 is 3 pixels, or
    // 192.
    FT_Stroker_Set(stroker, toInt(radius * 64), FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_ROUND, 0);
  }
  return true;
}

FontFreeType::~FontFreeType() {
  // Runs before the members are released, so the library and the file's bytes still exist while
  // the stroker and the face are closed.
  if (stroker) FT_Stroker_Done(stroker);
  if (face) FT_Done_Face(face);
}

RefPtr<FontAtlas> FontFreeType::createFontAtlas() {
  auto atlas = RefPtr<FontAtlas>::adopt(new FontAtlas(this));
  std::u16string text;
  // A dynamic collection gives an atlas with no letters prepared, and so does a text that can't be
  // converted.
  const char* glyphs = usedGlyphs == GlyphCollection::DYNAMIC ? nullptr : getCurrentGlyphCollection();
  if (glyphs && StringUtils::convertUtf8ToUtf16(glyphs, text)) atlas->prepareLetterDefinitions(text);
  return atlas;
}

// ---- Measures ----

int FontFreeType::getFontMaxHeight() const { return int(face->size->metrics.height >> 6); }
// The shift drops the fraction: 1200 gives 18.
int FontFreeType::getFontAscender() const { return int(face->size->metrics.ascender >> 6); }

std::vector<int> FontFreeType::getHorizontalKerningForTextUTF16(const std::u16string& text) const {
  std::vector<int> kernings(text.size());
  if (!FT_HAS_KERNING(face) || text.empty()) return kernings;
  FT_UInt previous = FT_Get_Char_Index(face, text[0]);
  for (std::size_t i = 1; i < text.size(); ++i) {
    FT_UInt glyph = FT_Get_Char_Index(face, text[i]);
    FT_Vector kerning;
    // Index 0 stands for a letter that the font lacks, and no kerning applies on either side of
    // it. The vector is read only if the call has filled it.
    if (previous && glyph && !FT_Get_Kerning(face, previous, glyph, FT_KERNING_DEFAULT, &kerning))
      kernings[i] = int(kerning.x >> 6);
    previous = glyph;
  }
  return kernings;
}

// ---- Letters ----

bool FontFreeType::getGlyphBitmap(char16_t letter, GlyphBitmap& glyph) const {
  FT_UInt index = FT_Get_Char_Index(face, letter);
  FT_Int32 flags = FT_LOAD_RENDER | FT_LOAD_NO_AUTOHINT;
  // Hinting would bend the shape to the pixels of this one size, but a distance field is drawn at
  // other scales.
  if (distanceFieldEnabled) flags |= FT_LOAD_NO_HINTING;
  if (!index || FT_Load_Glyph(face, index, flags)) return false;
  // The slot belongs to the face and is overwritten by the next load, so everything needed is
  // copied out of it first.
  const FT_GlyphSlot slot = face->glyph;
  glyph.width = int(slot->bitmap.width);
  glyph.height = int(slot->bitmap.rows);
  glyph.left = slot->bitmap_left;
  glyph.top = slot->bitmap_top;
  glyph.advance = int(slot->metrics.horiAdvance >> 6);
  copyCoverage(slot->bitmap, glyph.pixels);
  if (!stroker) return true;
  // Makes room for the outline on both sides: an advance of 10 with an outline of 2 becomes 14.
  glyph.advance += 2 * outlineSize;
  if (!glyph.width || !glyph.height) return true;  // a blank has nothing to outline
  // Rendering has turned the slot into a bitmap, but the stroker needs the shape. This load
  // therefore doesn't render, and it refuses bitmaps that the font brings along.
  return !FT_Load_Glyph(face, index, FT_LOAD_NO_BITMAP | FT_LOAD_NO_AUTOHINT) && addOutline(glyph);
}

// Composes the letter with the area that a round pen covers along its border, in two bytes a pixel.
bool FontFreeType::addOutline(GlyphBitmap& glyph) const {
  FT_Glyph border = nullptr;
  if (FT_Get_Glyph(face->glyph, &border)) return false;
  // Only the outer border is wanted. On success the stroker frees the old glyph and puts the new
  // one into border; on failure the old one stays, so a single FT_Done_Glyph below serves both
  // cases.
  bool stroked = !FT_Glyph_StrokeBorder(&border, stroker, false, true) && border->format == FT_GLYPH_FORMAT_OUTLINE;
  if (stroked) {
    FT_BBox box;
    FT_Glyph_Get_CBox(border, FT_GLYPH_BBOX_PIXELS, &box);
    // The box takes in both the border and the rendered letter, so the copying below stays within
    // it. A letter at left 1 with width 8 and a border from -1 to 11 give left -1 and width 12.
    int left = std::min(int(box.xMin), glyph.left), right = std::max(int(box.xMax), glyph.left + glyph.width);
    int bottom = std::min(int(box.yMin), glyph.top - glyph.height), top = std::max(int(box.yMax), glyph.top);
    int width = right - left, height = top - bottom;

    std::vector<std::uint8_t> outline(std::size_t(width) * std::size_t(height));
    FT_Bitmap target = {};
    target.width = unsigned(width);
    target.rows = unsigned(height);
    target.pitch = width;
    target.buffer = outline.data();
    target.num_grays = 256;
    target.pixel_mode = FT_PIXEL_MODE_GRAY;
    FT_Outline* shape = &reinterpret_cast<FT_OutlineGlyph>(border)->outline;
    // Moves the lower left corner of the box to the origin, where the target bitmap begins.
    FT_Outline_Translate(shape, -left * 64, -bottom * 64);
    stroked = !FT_Outline_Get_Bitmap(library->handle, shape, &target);

    std::vector<std::uint8_t> composed(outline.size() * 2);
    for (std::size_t i = 0; i < outline.size(); ++i) composed[2 * i] = outline[i];
    for (int y = 0; y < glyph.height; ++y)
      for (int x = 0; x < glyph.width; ++x) {
        // Rows count down from the top. With top 12, left -1, width 12 and a letter at top 10,
        // left 1, its first pixel is at 2 * 12 + 2 = 26, and its coverage goes into byte 53.
        int place = (top - glyph.top + y) * width + glyph.left - left + x;
        composed[std::size_t(2 * place + 1)] = glyph.pixels[std::size_t(y * glyph.width + x)];
      }
    glyph.pixels = std::move(composed);
    glyph.width = width;
    glyph.height = height;
  }
  FT_Done_Glyph(border);
  return stroked;
}

}  // namespace engine
