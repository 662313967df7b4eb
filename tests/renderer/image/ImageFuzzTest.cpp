/*
 * Checks that damaged image files cannot make the loader touch memory it does not own. It builds
 * one small valid file for each of many formats, alters copies of them at random and hands each
 * copy to a fresh image. Refusing a file is as good a result as accepting it, so a run fails only
 * through a sanitizer, a crash or an accepted image whose data is too short for its size.
 */
#include <gtest/gtest.h>

#include <numeric>
#include <random>

#include "engine/foundation/base/RefPtr.h"
#include "engine/renderer/image/Image.h"
#include "engine/renderer/image/decoders.h"
#include "tests/renderer/image/samples.h"

using engine::DecodedImage;
using samples::Bytes;

// The sanitizers are the real test here. What is accepted must also hold together.
static void readDamaged(const Bytes& file) {
  auto image = engine::RefPtr<engine::Image>::adopt(new engine::Image);
  if (image->initWithImageData(file.data(), std::ptrdiff_t(file.size()))) {
    // The first factor is widened before the multiplication, so a huge width and height from a
    // damaged header cannot overflow an int here.
    std::ptrdiff_t bits = std::ptrdiff_t(image->getWidth()) * image->getHeight() * image->getBitPerPixel();
    ASSERT_GE(image->getDataLen(), bits / 8);
  }
}

TEST(ImageFuzz, DamagedFilesNeverReadOrWriteOutsideTheirMemory) {
  Bytes pixels(8 * 8 * 4);
  std::iota(pixels.begin(), pixels.end(), 0);
  Bytes rgb(pixels.begin(), pixels.begin() + 8 * 8 * 3);
  // 0x83 repeats one pixel of three bytes 4 times (low seven bits plus 1); 0x03 is followed by 4
  // separate pixels. Together they fill the 4 x 2 picture.
  Bytes runs = {0x83, 1, 2, 3, 0x03, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12};
  struct {
    const char* name;
    Bytes file;
  } files[] = {
      {"PNG", samples::png({8, 8, 8, samples::RGBA, pixels})},
      {"PNG with palette", samples::png({8, 8, 8, samples::PALETTE, Bytes(64, 1), {1, 2, 3, 4, 5, 6}, {9}})},
      {"gzip", samples::gzip(samples::tga({2, 32, 8, 8, pixels}))},
      {"JPEG", samples::jpeg(8, 8, 3, rgb)},
      {"WebP", samples::webp(8, 8, pixels)},
      {"TIFF", samples::tiff(8, 8, pixels)},
      {"TGA", samples::tga({2, 32, 8, 8, pixels, true})},
      {"TGA in runs", samples::tga({10, 24, 4, 2, runs})},
      {"PVR 2", samples::pvr2(8, 8, 0x19, Bytes(3 * 32, 5))},
      {"PVR 2, plain", samples::pvr2(8, 8, 0x12, pixels)},
      {"PVR 3", samples::pvr3(8, 8, 0, 3, Bytes(3 * 32, 5))},
      {"PVR 3 with ETC1", samples::pvr3(8, 8, 6, 2, Bytes(5 * 8, 5))},
      {"PKM", samples::pkm(7, 7, Bytes(32, 5))},
      {"DDS", samples::dds(8, 8, "DXT5", 2, Bytes(5 * 16, 5))},
      {"KTX", samples::ktx(8, 8, 0x87EE, {Bytes(64, 5), Bytes(16, 5)})},
  };
  // The fixed seed gives every run the same damage. A new file in the list or another draw from
  // the generator shifts the damage of all that follows.
  std::mt19937 random(1);
  for (auto& original : files) {
    SCOPED_TRACE(original.name);
    for (int i = 0; i < 3000; ++i) {
      Bytes file = original.file;
      for (auto changes = random() % 4 + 1; changes; --changes) {
        // The header matters most; extreme values find more than random ones.
        std::size_t at = random() % (random() % 2 ? std::min<std::size_t>(file.size(), 70) : file.size());
        static constexpr std::uint8_t extremes[] = {0, 1, 0x7F, 0x80, 0xFF};
        file[at] = random() % 2 ? extremes[random() % 5] : std::uint8_t(random());
      }
      // About a quarter of the copies also lose their end; the new length lies between 0 and one
      // byte less than before.
      if (random() % 4 == 0) file.resize(random() % file.size());
      // Spare capacity after the cut could hide a read just past the end from the sanitizer.
      file.shrink_to_fit();
      readDamaged(file);
    }
  }
}
