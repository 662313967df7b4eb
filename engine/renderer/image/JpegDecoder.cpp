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

// The library leaves with longjmp, over no object that would need its destructor.
static bool readPicture(jpeg_decompress_struct& jpeg, JpegErrors& errors, Bytes bytes, DecodedImage& out) {
  if (setjmp(errors.leave)) return false;
  jpeg_create_decompress(&jpeg);
  errors.progress.progress_monitor = limitScans;
  jpeg.progress = &errors.progress;
  jpeg_mem_src(&jpeg, bytes.data(), bytes.size());
  jpeg_read_header(&jpeg, TRUE);
  bool grey = jpeg.jpeg_color_space == JCS_GRAYSCALE;
  jpeg.out_color_space = grey ? JCS_GRAYSCALE : JCS_RGB;
  // Before the library makes its own buffers for the picture.
  if (!out.allocate(jpeg.image_width, jpeg.image_height, grey ? PixelFormat::I8 : PixelFormat::RGB888)) return false;

  jpeg_start_decompress(&jpeg);
  std::size_t rowLength = std::size_t(jpeg.output_width) * std::size_t(jpeg.output_components);
  if (rowLength * jpeg.output_height != out.data.size()) return false;
  while (jpeg.output_scanline < jpeg.output_height) {
    JSAMPROW row = out.data.data() + jpeg.output_scanline * rowLength;
    jpeg_read_scanlines(&jpeg, &row, 1);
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
