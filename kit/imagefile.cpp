#include "kit/imagefile.h"

#include <jpeglib.h>
#include <png.h>

#include <csetjmp>
#include <cstdlib>
#include <memory>
#include <vector>

#include "kit/files.h"

namespace kit {

namespace {

bool valid(const std::uint8_t* pixels, int width, int height, int channels) {
  return pixels && width > 0 && height > 0 && width <= 65500 && height <= 65500 && (channels == 3 || channels == 4);
}

struct JpegError {
  jpeg_error_mgr manager;
  std::jmp_buf exit;
};

// Apart from its caller, since the library leaves by longjmp and no object may need its destructor then.
bool compress(const std::uint8_t* pixels, int width, int height, int channels, int quality, unsigned char** bytes,
              unsigned long* length) {
  jpeg_compress_struct jpeg;
  JpegError error;
  jpeg.err = jpeg_std_error(&error.manager);
  error.manager.error_exit = [](j_common_ptr info) { std::longjmp(reinterpret_cast<JpegError*>(info->err)->exit, 1); };
  error.manager.output_message = [](j_common_ptr) {};
  if (setjmp(error.exit)) {
    jpeg_destroy_compress(&jpeg);
    return false;
  }
  jpeg_create_compress(&jpeg);
  jpeg_mem_dest(&jpeg, bytes, length);
  jpeg.image_width = JDIMENSION(width);
  jpeg.image_height = JDIMENSION(height);
  jpeg.input_components = channels;
  jpeg.in_color_space = channels == 4 ? JCS_EXT_RGBX : JCS_RGB;
  jpeg_set_defaults(&jpeg);
  jpeg_set_quality(&jpeg, quality, true);
  jpeg_start_compress(&jpeg, true);
  while (jpeg.next_scanline < jpeg.image_height) {
    auto row = const_cast<JSAMPROW>(pixels + std::size_t(jpeg.next_scanline) * width * channels);
    jpeg_write_scanlines(&jpeg, &row, 1);
  }
  jpeg_finish_compress(&jpeg);
  jpeg_destroy_compress(&jpeg);
  return true;
}

}  // namespace

bool writePng(const std::string& path, const std::uint8_t* pixels, int width, int height, int channels) {
  if (!valid(pixels, width, height, channels)) return false;
  png_image image = {};
  image.version = PNG_IMAGE_VERSION;
  image.width = png_uint_32(width);
  image.height = png_uint_32(height);
  image.format = channels == 4 ? PNG_FORMAT_RGBA : PNG_FORMAT_RGB;
  std::vector<std::uint8_t> bytes(PNG_IMAGE_PNG_SIZE_MAX(image));
  png_alloc_size_t length = bytes.size();
  return png_image_write_to_memory(&image, bytes.data(), &length, 0, pixels, 0, nullptr) &&
         writeFileAtomically(path, {bytes.data(), length});
}

bool writeJpeg(const std::string& path, const std::uint8_t* pixels, int width, int height, int channels, int quality) {
  if (!valid(pixels, width, height, channels)) return false;
  unsigned char* bytes = nullptr;
  unsigned long length = 0;
  const bool good = compress(pixels, width, height, channels, quality, &bytes, &length);
  std::unique_ptr<unsigned char, decltype(&std::free)> owner(bytes, std::free);
  return good && writeFileAtomically(path, {bytes, length});
}

}  // namespace kit
