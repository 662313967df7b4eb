#include <csetjmp>
#include <cstdio>
// jpeglib.h needs FILE and size_t declared before it.
#include <jpeglib.h>

#include "engine/renderer/image/decoders.h"

namespace engine {

struct JpegErrors {
  jpeg_error_mgr manager;  // first: the library hands back a pointer to it
  std::jmp_buf leave;
  jpeg_progress_mgr progress;
};

// Each scan of a progressive file goes over the whole picture, and may be a few bytes long. Honest ones have about ten.
static void limitScans(j_common_ptr jpeg) {
  constexpr int mostScans = 64;
  if (reinterpret_cast<j_decompress_ptr>(jpeg)->input_scan_number > mostScans) jpeg->err->error_exit(jpeg);
}

// Programs for print store how much ink there is, and those that leave their mark in the file, how much there is not.
static void mixInks(const JSAMPLE* inks, std::uint8_t* rgb, unsigned width, bool inverted) {
  for (const JSAMPLE* end = inks + width * 4; inks != end; inks += 4) {
    const auto light = [inverted](int ink) { return inverted ? ink : 255 - ink; };
    for (int i = 0; i < 3; ++i) *rgb++ = std::uint8_t(light(inks[i]) * light(inks[3]) / 255);
  }
}

// The library leaves with longjmp, over no object that would need its destructor.
static bool readPicture(jpeg_decompress_struct& jpeg, JpegErrors& errors, Bytes bytes, DecodedImage& out) {
  if (setjmp(errors.leave)) return false;
  jpeg_create_decompress(&jpeg);
  errors.progress.progress_monitor = limitScans;
  jpeg.progress = &errors.progress;
  jpeg_mem_src(&jpeg, bytes.data(), bytes.size());
  jpeg_read_header(&jpeg, TRUE);
  bool grey = jpeg.jpeg_color_space == JCS_GRAYSCALE;
  bool printed = jpeg.jpeg_color_space == JCS_CMYK || jpeg.jpeg_color_space == JCS_YCCK;
  jpeg.out_color_space = grey ? JCS_GRAYSCALE : printed ? JCS_CMYK : JCS_RGB;
  // Before the library makes its own buffers for the picture.
  if (!out.allocate(jpeg.image_width, jpeg.image_height, grey ? PixelFormat::I8 : PixelFormat::RGB888)) return false;

  jpeg_start_decompress(&jpeg);
  std::size_t rowLength = std::size_t(jpeg.output_width) * (grey ? 1 : 3);
  if (rowLength * jpeg.output_height != out.data.size()) return false;
  JSAMPARRAY inks = nullptr;  // a row, in memory that ends with the library's
  if (printed)
    inks = jpeg.mem->alloc_sarray(reinterpret_cast<j_common_ptr>(&jpeg), JPOOL_IMAGE, jpeg.output_width * 4, 1);
  while (jpeg.output_scanline < jpeg.output_height) {
    JSAMPROW row = out.data.data() + jpeg.output_scanline * rowLength;
    jpeg_read_scanlines(&jpeg, inks ? inks : &row, 1);
    if (inks) mixInks(*inks, row, jpeg.output_width, jpeg.saw_Adobe_marker);
  }
  return true;
}

bool decodeJpeg(Bytes bytes, DecodedImage& out) {
  jpeg_decompress_struct jpeg{};
  JpegErrors errors{};
  jpeg.err = jpeg_std_error(&errors.manager);
  errors.manager.error_exit = [](j_common_ptr jpeg) {
    std::longjmp(reinterpret_cast<JpegErrors*>(jpeg->err)->leave, 1);
  };
  errors.manager.output_message = [](j_common_ptr) {};
  bool read = readPicture(jpeg, errors, bytes, out);
  jpeg_destroy_decompress(&jpeg);
  out.premultiplied = false;
  return read;
}

}  // namespace engine
