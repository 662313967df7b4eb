// Looks at captures for scripts/play-examples.
//   picture share FILE.png RRGGBB X Y WIDTH HEIGHT   prints how many percent of that box have about that colour; y is
//   up picture halve FILE.png SMALL.png                 the same picture at half the size
#include <png.h>

#include <cstdio>
#include <cstdlib>
#include <string_view>
#include <vector>

namespace {

constexpr int channels = 3;
constexpr int tolerance = 24;  // levels in each channel: a gradient or a soft light is still its colour

struct Picture {
  int width = 0, height = 0;
  std::vector<png_byte> pixels;  // top row first

  int at(int x, int row, int channel) const { return pixels[(row * width + x) * channels + channel]; }
};

bool read(const char* path, Picture& picture) {
  png_image file{};
  file.version = PNG_IMAGE_VERSION;
  if (!png_image_begin_read_from_file(&file, path)) return false;
  file.format = PNG_FORMAT_RGB;
  picture = {int(file.width), int(file.height), std::vector<png_byte>(PNG_IMAGE_SIZE(file))};
  return png_image_finish_read(&file, nullptr, picture.pixels.data(), 0, nullptr);
}

bool write(const char* path, const Picture& picture) {
  png_image file{};
  file.version = PNG_IMAGE_VERSION;
  file.width = picture.width;
  file.height = picture.height;
  file.format = PNG_FORMAT_RGB;
  return png_image_write_to_file(&file, path, false, picture.pixels.data(), 0, nullptr);
}

bool printShare(const Picture& picture, long color, int left, int bottom, int width, int height) {
  if (left < 0 || bottom < 0 || width < 1 || height < 1) return false;
  if (left + width > picture.width || bottom + height > picture.height) return false;
  int count = 0;
  for (int y = bottom; y < bottom + height; ++y)
    for (int x = left; x < left + width; ++x) {
      bool alike = true;
      for (int channel = 0; channel < channels; ++channel)
        alike &=
            std::abs(picture.at(x, picture.height - 1 - y, channel) - (color >> (16 - 8 * channel) & 255)) <= tolerance;
      count += alike;
    }
  std::printf("%d\n", 100 * count / (width * height));
  return true;
}

Picture halved(const Picture& large) {
  Picture small{large.width / 2, large.height / 2, {}};
  for (int row = 0; row < small.height; ++row)
    for (int x = 0; x < small.width; ++x)
      for (int channel = 0; channel < channels; ++channel) {
        int sum = 2;
        for (int corner = 0; corner < 4; ++corner) sum += large.at(2 * x + corner % 2, 2 * row + corner / 2, channel);
        small.pixels.push_back(png_byte(sum / 4));
      }
  return small;
}

bool run(int count, char** arguments) {
  Picture picture;
  if (count < 4 || !read(arguments[2], picture)) return false;
  const std::string_view command = arguments[1];
  if (command == "halve") return write(arguments[3], halved(picture));
  const auto number = [&](int i) { return std::atoi(arguments[i]); };
  return command == "share" && count == 8 &&
         printShare(picture, std::strtol(arguments[3], nullptr, 16), number(4), number(5), number(6), number(7));
}

}  // namespace

int main(int count, char** arguments) {
  if (run(count, arguments)) return 0;
  std::fputs("picture: wrong arguments, a box outside the picture, or a file that cannot be read or written\n", stderr);
  return 1;
}
