/*
 * Decodes PNG bytes from memory through libpng into one of four formats: I8, AI88, RGB888 or
 * RGBA8888. decodePng owns the library's structures and the row pointers, while readPicture does
 * the work that may fail and be left by longjmp. readPng feeds the library from the caller's span.
 */
#include <png.h>

#include <csetjmp>
#include <cstring>

#include "engine/renderer/image/decoders.h"

namespace engine {

// Moves the start of the span in decodePng forward, so it serves as the read position. png_error
// does not return, so the copy never runs past the end.
static void readPng(png_structp png, png_bytep to, png_size_t count) {
  auto& left = *static_cast<Bytes*>(png_get_io_ptr(png));
  if (count > left.size()) png_error(png, "the file ends early");
  std::memcpy(to, left.data(), count);
  left = left.subspan(count);
}

static PixelFormat formatOf(int colorType) {
  switch (colorType) {
    case PNG_COLOR_TYPE_GRAY:
      return PixelFormat::I8;
    case PNG_COLOR_TYPE_GRAY_ALPHA:
      return PixelFormat::AI88;
    case PNG_COLOR_TYPE_RGB:
      return PixelFormat::RGB888;
    default:
      return PixelFormat::RGBA8888;
  }
}

// The library leaves with longjmp, over no object that would need its destructor: `rows` belongs to the caller.
static bool readPicture(png_structp png, png_infop info, DecodedImage& out, std::vector<png_bytep>& rows) {
  // An error in any library call below comes back here with a value other than 0.
  if (setjmp(png_jmpbuf(png))) return false;
  png_read_info(png, info);
  png_set_expand(png);  // palettes to colours, short samples to bytes, transparency to an alpha channel
  png_set_strip_16(png);
  png_set_interlace_handling(png);
  // Applies the requests above to `info`; colour type and row length asked for afterwards describe
  // the converted pixels.
  png_read_update_info(png, info);

  if (!out.allocate(png_get_image_width(png, info), png_get_image_height(png, info),
                    formatOf(png_get_color_type(png, info))))
    return false;
  std::size_t rowLength = out.data.size() / std::size_t(out.height);
  // The library writes whole rows through bare pointers, so its row length must match ours
  // exactly.
  if (png_get_rowbytes(png, info) != rowLength) return false;
  rows.resize(std::size_t(out.height));
  for (std::size_t y = 0; y < rows.size(); ++y) rows[y] = out.data.data() + y * rowLength;
  png_read_image(png, rows.data());
  return true;
}

bool decodePng(Bytes bytes, DecodedImage& out) {
  png_structp png = png_create_read_struct(
      PNG_LIBPNG_VER_STRING, nullptr, [](png_structp png, png_const_charp) { png_longjmp(png, 1); },
      [](png_structp, png_const_charp) {});
  png_infop info = png ? png_create_info_struct(png) : nullptr;
  std::vector<png_bytep> rows;
  if (info) png_set_read_fn(png, &bytes, readPng);
  bool read = info && readPicture(png, info, out, rows);
  png_destroy_read_struct(&png, &info, nullptr);
  if (!read) return false;
  // AI88 keeps its straight alpha, and the flag says so.
  out.premultiplied = out.format == PixelFormat::RGBA8888;
  if (out.premultiplied) premultiply(out.data);
  return true;
}

}  // namespace engine
