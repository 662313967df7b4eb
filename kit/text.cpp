/*
 * Turns UTF-8 text into a premultiplied bitmap: Fontconfig finds the font, Pango breaks and places
 * the lines, and cairo paints them. `drawText` brings `fonts` in line with the current bundle
 * folder, takes the font from its cache, lays the text out, and paints as many lines as `measure`
 * counted. `fonts` lives from call to call and has no lock, so calls must come one at a time. Its
 * `open` has to run first, since the lookups need its context.
 */
#include "kit/text.h"

#include <fontconfig/fontconfig.h>
#include <pango/pangocairo.h>
#include <pango/pangofc-fontmap.h>

#include <algorithm>
#include <cmath>
#include <cstring>
#include <filesystem>
#include <map>
#include <memory>

#include "kit/files.h"

namespace fs = std::filesystem;

namespace kit {

namespace {

template <auto Function>
struct Call {
  // Generic, since `g_object_unref` takes a void pointer and the others their own type.
  void operator()(auto* object) const { Function(object); }
};
using Description = std::unique_ptr<PangoFontDescription, Call<pango_font_description_free>>;
using Layout = std::unique_ptr<PangoLayout, Call<g_object_unref>>;
using Picture = std::unique_ptr<cairo_surface_t, Call<cairo_surface_destroy>>;
using Pen = std::unique_ptr<cairo_t, Call<cairo_destroy>>;

// An empty `description` marks an entry that `find` has just created and still has to fill.
struct Font {
  Description description;
  double accents = 0;  // the room that they need above each line, as a share of the font's size
};

// The fonts of the system and of one game.
struct Fonts {
  std::string bundle;
  std::map<std::string, std::string> files;  // the game's, by name without folder and extension
  std::map<std::string, Font> known;         // those that were asked for
  PangoContext* context = nullptr;

  // The first file of a stem keeps the key: after a/Title.ttf, b/Title.otf returns false, though
  // Fontconfig then has both.
  bool addFile(const fs::path& path) {
    return isFontFile(path) && FcConfigAppFontAddFile(nullptr, reinterpret_cast<const FcChar8*>(path.c_str())) &&
           files.emplace(path.stem(), path).second;
  }

  void open(const std::string& newBundle) {
    // The context is asked too: before the first call an empty `newBundle` would equal `bundle`,
    // and nothing would be set up.
    if (context && bundle == newBundle) return;
    if (context) g_object_unref(context);
    bundle = newBundle;
    files.clear();
    // These were matched and measured with the former bundle's fonts.
    known.clear();
    FcConfigAppFontClear(nullptr);
    // With an error code a missing folder ends the loop instead of throwing.
    std::error_code error;
    for (fs::recursive_directory_iterator entry(bundle, fs::directory_options::skip_permission_denied, error), end;
         !error && entry != end; entry.increment(error))
      addFile(entry->path());
    // `hasFile` casts this map to a Fontconfig one, so the FreeType kind is required. The context
    // keeps its own reference to it.
    PangoFontMap* map = pango_cairo_font_map_new_for_font_type(CAIRO_FONT_TYPE_FT);
    context = pango_font_map_create_context(map);
    g_object_unref(map);
    // Letters keep their shape and distance at every size, as on the phone.
    cairo_font_options_t* options = cairo_font_options_create();
    cairo_font_options_set_hint_style(options, CAIRO_HINT_STYLE_NONE);
    cairo_font_options_set_hint_metrics(options, CAIRO_HINT_METRICS_OFF);
    cairo_font_options_set_antialias(options, CAIRO_ANTIALIAS_GRAY);
    pango_cairo_context_set_font_options(context, options);
    cairo_font_options_destroy(options);
    pango_context_set_round_glyph_positions(context, false);
  }

  bool hasFile(const std::string& fontName) {
    // Folder and ending don't count: Title, Title.ttf and fonts/Title.otf ask for the same key.
    if (files.contains(fs::path(fontName).stem())) return true;
    if (!addFile(fs::path(bundle) / fontName)) return false;  // in a linked folder, which `open` passes over
    // Pango keeps what it has looked up, so it must be told of the new file.
    pango_fc_font_map_config_changed(PANGO_FC_FONT_MAP(pango_context_get_font_map(context)));
    return true;
  }

  // The one that fits best: a file of the game, a family, or what the system has in its place.
  const Font& find(const std::string& fontName) {
    // A map's entries stay in place when others are added, so the returned reference holds until
    // `open` clears the map.
    Font& font = known[fontName];
    if (font.description) return font;
    const std::string name = fs::path(fontName).stem();
    int count = 0;
    FcPattern* pattern = nullptr;
    if (hasFile(fontName))
      pattern = FcFreeTypeQuery(reinterpret_cast<const FcChar8*>(files[name].c_str()), 0, nullptr, &count);
    if (pattern) {
      // The names inside the file decide, as they may differ from the file's own. False leaves out
      // the size, which is set before each layout.
      font.description.reset(pango_fc_font_description_from_pattern(pattern, false));
      FcPatternDestroy(pattern);
    } else {
      font.description.reset(pango_font_description_new());
      pango_font_description_set_family(font.description.get(), name.empty() ? "sans-serif" : name.c_str());
    }
    font.accents = measureAccents(font.description.get());
    return font;
  }

  // In some fonts a line is no higher than its capitals, and the accents on them would be cut off.
  double measureAccents(PangoFontDescription* description) {
    const int size = 100 * PANGO_SCALE;
    pango_font_description_set_absolute_size(description, size);
    Layout layout(pango_layout_new(context));
    pango_layout_set_font_description(layout.get(), description);
    pango_layout_set_text(layout.get(), "\u00c5\u00c9", -1);
    PangoRectangle ink;
    pango_layout_get_extents(layout.get(), &ink, nullptr);
    // Ink above the line's top has a negative y. If it begins 5 pixels above at size 100, the
    // share is 0.05, and text of size 40 gets 2 more pixels for each line.
    return std::max(0.0, double(-ink.y) / size);
  }
} fonts;

// Where lines of the box's height end: one that would stick out is not drawn, but the first always is.
struct Measure {
  int width, height, lines;
};
// With lines of 20 pixels, accents of 2 and a box of 50, the bottoms are 22, 44 and 66, so two
// lines and a height of 44 come out. The width is that of the whole layout, omitted lines
// included.
Measure measure(PangoLayout* layout, int boxHeight, double accents) {
  PangoRectangle all;
  pango_layout_get_extents(layout, nullptr, &all);
  Measure result = {int(std::ceil(double(all.width) / PANGO_SCALE)), 0, 0};
  PangoLayoutIter* line = pango_layout_get_iter(layout);
  do {
    PangoRectangle place;
    pango_layout_iter_get_line_extents(line, nullptr, &place);
    const int bottom = int(std::ceil(double(place.y + place.height) / PANGO_SCALE + accents * (result.lines + 1)));
    // A box height of 0 sets no limit.
    if (result.lines && boxHeight > 0 && bottom > boxHeight) break;
    result.height = bottom;
    ++result.lines;
  } while (pango_layout_iter_next_line(line));
  pango_layout_iter_free(line);
  return result;
}

}  // namespace

bool isFontFile(const std::string& font) {
  const std::string extension = fs::path(font).extension();
  return std::ranges::any_of(std::initializer_list<const char*>{".ttf", ".otf", ".ttc"},
                             [&](const char* each) { return strcasecmp(each, extension.c_str()) == 0; });
}
bool hasFontFile(const std::string& font) {
  // Otherwise the list of files could belong to another bundle, or be empty still.
  fonts.open(bundleFolder());
  return fonts.hasFile(font);
}

Bitmap drawText(const std::string& utf8, const TextStyle& style) {
  // The text ends at its first zero byte, if it has one.
  const std::size_t length = std::strlen(utf8.c_str());
  if (!length || !g_utf8_validate(utf8.c_str(), gssize(length), nullptr)) return {};
  const double size = style.size > 0 ? style.size : TextStyle().size;
  const double stroke = std::max(style.stroke, 0.0);
  // Written as a negation so that a stroke that is not a number, which passes `std::max`, is
  // turned away as well.
  if (!(size <= style.largestSide && stroke <= style.largestSide)) return {};

  fonts.open(bundleFolder());
  const Font& font = fonts.find(style.font);
  const double accents = font.accents * size;
  // A copy, because the cached description serves every size.
  Description description(pango_font_description_copy(font.description.get()));
  pango_font_description_set_absolute_size(description.get(), size * PANGO_SCALE);
  Layout layout(pango_layout_new(fonts.context));
  pango_layout_set_font_description(layout.get(), description.get());
  pango_layout_set_text(layout.get(), utf8.c_str(), int(length));
  pango_layout_set_wrap(layout.get(), PANGO_WRAP_WORD_CHAR);
  PangoAttrList* attributes = pango_attr_list_new();
  pango_attr_list_insert(attributes, pango_attr_insert_hyphens_new(false));  // where a long word is cut
  pango_layout_set_attributes(layout.get(), attributes);
  pango_attr_list_unref(attributes);
  // Without a width, lines end only where the text itself breaks them.
  const int boxWidth = std::min(style.width, style.largestSide);
  if (boxWidth > 0) pango_layout_set_width(layout.get(), boxWidth * PANGO_SCALE);

  const Measure text = measure(layout.get(), style.height, accents);
  const int margin = int(std::ceil(stroke));
  const int width = std::max(style.width, text.width), height = std::max(style.height, text.height);
  // The margins are subtracted from the limit, not added to the sides, which could overflow for a
  // huge box.
  if (width <= 0 || height <= 0 || width > style.largestSide - 2 * margin || height > style.largestSide - 2 * margin)
    return {};
  Bitmap bitmap = {width + 2 * margin, height + 2 * margin, {}};
  constexpr std::int64_t mostPixels = 1 << 24;  // 64 MB: several screens full
  if (std::int64_t(bitmap.width) * bitmap.height > mostPixels) return {};

  // Alignment needs a width, and a text without a box has had none so far.
  pango_layout_set_width(layout.get(), width * PANGO_SCALE);
  pango_layout_set_alignment(layout.get(), style.horizontal == TextStyle::Right    ? PANGO_ALIGN_RIGHT
                                           : style.horizontal == TextStyle::Center ? PANGO_ALIGN_CENTER
                                                                                   : PANGO_ALIGN_LEFT);
  int top = 0;
  if (style.vertical == TextStyle::Bottom) top = height - text.height;
  // A text 44 high in a box of 100 begins at 28. `height` is at least the text's, so `top` is not
  // negative.
  if (style.vertical == TextStyle::Middle) top = (height - text.height) / 2;

  Picture picture(cairo_image_surface_create(CAIRO_FORMAT_ARGB32, bitmap.width, bitmap.height));
  Pen pen(cairo_create(picture.get()));
  const auto setColor = [&](const std::array<std::uint8_t, 3>& color) {
    cairo_set_source_rgb(pen.get(), color[0] / 255.0, color[1] / 255.0, color[2] / 255.0);
  };
  // Must place lines just as `measure` counted them: the second one moves down by two shares of
  // accents, its own and the first line's.
  const auto eachLine = [&](auto draw) {
    PangoLayoutIter* line = pango_layout_get_iter(layout.get());
    for (int i = 0; i < text.lines; ++i, pango_layout_iter_next_line(line)) {
      PangoRectangle place;
      pango_layout_iter_get_line_extents(line, nullptr, &place);
      cairo_move_to(pen.get(), margin + double(place.x) / PANGO_SCALE,
                    margin + top + accents * (i + 1) + double(pango_layout_iter_get_baseline(line)) / PANGO_SCALE);
      draw(pen.get(), pango_layout_iter_get_line_readonly(line));
    }
    pango_layout_iter_free(line);
  };
  // The stroke comes first: it is centred on the outline, and the fill then covers its inner half.
  if (stroke > 0) {
    setColor(style.strokeColor);
    cairo_set_line_width(pen.get(), stroke);
    cairo_set_line_join(pen.get(), CAIRO_LINE_JOIN_ROUND);
    eachLine(pango_cairo_layout_line_path);
    cairo_stroke(pen.get());
  }
  setColor(style.fill);
  eachLine(pango_cairo_show_layout_line);
  pen.reset();
  cairo_surface_flush(picture.get());
  // Cairo hands out an object even when creation fails, and its status tells. Without this check
  // the pixel pointer below could be null.
  if (cairo_surface_status(picture.get()) != CAIRO_STATUS_SUCCESS) return {};

  const unsigned char* row = cairo_image_surface_get_data(picture.get());
  const int stride = cairo_image_surface_get_stride(picture.get());
  bitmap.pixels.resize(std::size_t(bitmap.width) * bitmap.height * 4);
  std::uint8_t* out = bitmap.pixels.data();
  // Rows are stepped by the stride, which may be larger than four bytes a pixel.
  for (int y = 0; y < bitmap.height; ++y, row += stride)
    for (int x = 0; x < bitmap.width; ++x, out += 4) {
      std::uint32_t pixel;
      // ARGB32 is one word in the machine's byte order, so shifts work on any machine: 0x80402010
      // gives red 0x40, green 0x20, blue 0x10 and alpha 0x80.
      std::memcpy(&pixel, row + x * 4, 4);
      out[0] = std::uint8_t(pixel >> 16);
      out[1] = std::uint8_t(pixel >> 8);
      out[2] = std::uint8_t(pixel);
      out[3] = std::uint8_t(pixel >> 24);
    }
  return bitmap;
}

}  // namespace kit
