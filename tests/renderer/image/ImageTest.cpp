/*
 * Feeds small files made in memory to the image loader and compares the type, format, alpha state
 * and pixel bytes that come out. Further tests cover input that has to be refused, raw pixels, and
 * saving to a temporary folder followed by reading back. The files come from the samples helpers,
 * and most tests go through read(), which turns a refusal into a null pointer.
 */
#include "engine/renderer/image/Image.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>

#include "engine/foundation/base/RefPtr.h"
#include "tests/renderer/image/samples.h"

using engine::Image;
using engine::PixelFormat;
using engine::RefPtr;
using samples::Bytes;

// A refused image is released on return, since the pointer that adopted it is its only owner here.
static RefPtr<Image> read(const Bytes& file) {
  auto image = RefPtr<Image>::adopt(new Image);
  return image->initWithImageData(file.data(), std::ptrdiff_t(file.size())) ? image : nullptr;
}

static Bytes pixelsOf(const Image& image) { return {image.getData(), image.getData() + image.getDataLen()}; }

struct ImageCase {
  const char* name;
  Bytes file;
  Image::Format type;
  PixelFormat format;
  bool premultiplied;
  Bytes pixels;  // of a picture of 2 x 1
  // Largest difference allowed for each byte. It stays 0 where the way through the format is exact
  // and is raised for JPEG, whose compression changes values, and for one TIFF.
  int tolerance = 0;
};

// Each case is a picture of 2 x 1, so the expected bytes can be worked out by hand. The cases
// cover the formats as well as variants within one format, such as palettes, few or many bits a
// sample, and alpha.
TEST(Image, EveryKindOfFileGivesItsPixels) {
  using enum PixelFormat;
  // Colours are expected multiplied by alpha: 200, 100, 50 with alpha 128 becomes 200 * 128 / 255
  // = 100, then 50 and 25. The second pixel is opaque and keeps its values.
  const Bytes red2 = {255, 0, 0, 255, 0, 0}, half = {200, 100, 50, 128, 10, 20, 30, 255};
  const Bytes halfPremultiplied = {100, 50, 25, 128, 10, 20, 30, 255};
  // Some values by hand: the bits 01 00 pick palette entry 1, then entry 0. Samples of 16 bits
  // keep their high byte. Inks 0, 200, 150 with black 50 give 255 * 205 / 255 = 205, 55 * 205 /
  // 255 = 44 and 105 * 205 / 255 = 84; the print variant holds the same inks inverted. A TGA pixel
  // of 0x7C00 moves up one bit and gets the alpha bit, which makes 0xF801, stored as 0x01, 0xF8.
  const ImageCase cases[] = {
      {"RGB", samples::png({2, 1, 8, samples::RGB, red2}), Image::Format::PNG, RGB888, false, red2},
      {"RGBA", samples::png({2, 1, 8, samples::RGBA, half}), Image::Format::PNG, RGBA8888, true, halfPremultiplied},
      {"grey TIFF with straight alpha",
       samples::tiff(2, 1, {200, 128, 215, 0}),
       Image::Format::TIFF,
       RGBA8888,
       true,
       {100, 100, 100, 128, 0, 0, 0, 0}},
      {"palette with a transparent entry",
       samples::png({2, 1, 8, samples::PALETTE, {0, 1}, {200, 100, 50, 1, 2, 3}, {128}}),
       Image::Format::PNG,
       RGBA8888,
       true,
       {100, 50, 25, 128, 1, 2, 3, 255}},
      {"palette of 2 bits",
       samples::png({2, 1, 2, samples::PALETTE, {0b01000000}, {1, 2, 3, 4, 5, 6}}),
       Image::Format::PNG,
       RGB888,
       false,
       {4, 5, 6, 1, 2, 3}},
      {"grey of 1 bit", samples::png({2, 1, 1, samples::GREY, {0b01000000}}), Image::Format::PNG, I8, false, {0, 255}},
      {"grey with alpha",
       samples::png({2, 1, 8, samples::GREY_ALPHA, {9, 8, 7, 6}}),
       Image::Format::PNG,
       AI88,
       false,
       {9, 8, 7, 6}},
      {"16 bits a sample",
       samples::png({2, 1, 16, samples::GREY, {77, 1, 88, 2}}),
       Image::Format::PNG,
       I8,
       false,
       {77, 88}},
      {"packed with gzip", samples::gzip(samples::png({2, 1, 8, samples::RGB, red2})), Image::Format::PNG, RGB888,
       false, red2},
      {"colour JPEG", samples::jpeg(2, 1, 3, red2), Image::Format::JPG, RGB888, false, red2, 4},
      {"grey JPEG", samples::jpeg(2, 1, 1, {100, 100}), Image::Format::JPG, I8, false, {100, 100}, 2},
      {"JPEG of inks",
       samples::inkJpeg(2, 1, {0, 200, 150, 50, 0, 0, 0, 255}, false),
       Image::Format::JPG,
       RGB888,
       false,
       {205, 44, 84, 0, 0, 0},
       4},
      {"JPEG for print",
       samples::inkJpeg(2, 1, {255, 55, 105, 205, 255, 55, 105, 205}, true),
       Image::Format::JPG,
       RGB888,
       false,
       {205, 44, 84, 205, 44, 84},
       4},
      {"WebP", samples::webp(2, 1, half), Image::Format::WEBP, RGBA8888, true, halfPremultiplied},
      {"TIFF", samples::tiff(2, 1, half), Image::Format::TIFF, RGBA8888, true, halfPremultiplied, 1},
      {"TGA", samples::tga({2, 24, 2, 1, {3, 2, 1, 6, 5, 4}}), Image::Format::TGA, RGB888, false, {1, 2, 3, 4, 5, 6}},
      {"TGA with an id", samples::tga({3, 8, 2, 1, {1, 2}, false, {9, 9, 9}}), Image::Format::TGA, I8, false, {1, 2}},
      // Alpha in the highest bit, then red: it moves to the lowest.
      {"TGA of 16 bits",
       samples::tga({2, 16, 2, 1, {0x00, 0xFC, 0x1F, 0x00}, false, {}, 1}),
       Image::Format::TGA,
       RGB5A1,
       false,
       {0x01, 0xF8, 0x3E, 0x00}},
      {"TGA of 15 bits",
       samples::tga({2, 16, 2, 1, {0x00, 0x7C, 0x1F, 0x00}}),
       Image::Format::TGA,
       RGB5A1,
       false,
       {0x01, 0xF8, 0x3F, 0x00}},
      {"ETC1", samples::pkm(2, 1, {0, 0, 0, 0, 0, 0, 0, 0}), Image::Format::ETC, RGB888, true, {2, 2, 2, 2, 2, 2}},
      {"S3TC",
       samples::dds(2, 1, "DXT1", 1, {255, 255, 0, 0, 0, 0, 0, 0}),
       Image::Format::S3TC,
       RGBA8888,
       true,
       {248, 255, 248, 255, 248, 255, 248, 255}},
      {"ATITC",
       samples::ktx(2, 1, 0x8C92, {{0xFF, 0x7F, 0, 0, 0, 0, 0, 0}}),
       Image::Format::ATITC,
       RGBA8888,
       true,
       {248, 255, 248, 255, 248, 255, 248, 255}},
  };
  for (auto& c : cases) {
    SCOPED_TRACE(c.name);
    auto image = read(c.file);
    // A failed ASSERT leaves the whole test, not just this case. It has to stand before the first
    // use of the pointer.
    ASSERT_TRUE(image);
    EXPECT_EQ(image->getFileType(), c.type);
    EXPECT_EQ(image->getRenderFormat(), c.format);
    EXPECT_EQ(image->hasPremultipliedAlpha(), c.premultiplied);
    EXPECT_EQ(image->getWidth(), 2);
    EXPECT_EQ(image->getHeight(), 1);
    Bytes pixels = pixelsOf(*image);
    // The sizes must agree before the loop below indexes both arrays.
    ASSERT_EQ(pixels.size(), c.pixels.size());
    for (std::size_t i = 0; i < pixels.size(); ++i) EXPECT_NEAR(pixels[i], c.pixels[i], c.tolerance) << "byte " << i;
  }
}

TEST(Image, BytesThatAreNoWholeImageAreRefused) {
  Bytes png = samples::png({2, 2, 8, samples::RGB, Bytes(12, 9)});
  // 50 bytes cover the signature (8), the whole header chunk (25) and the first 9 bytes of
  // compressed data, so the cut falls inside the pixels.
  Bytes cutPng(png.begin(), png.begin() + 50), hugePng = png;
  // Byte 16 is the highest of the width, after 8 bytes of signature, 4 of length and 4 of chunk
  // name. The checksum of the chunk is not renewed, so it no longer fits either.
  hugePng[16] = 1;  // 16 million pixels wide
  // The short ones miss their size narrowly: two TGA pixels of 24 bits need 6 bytes and get 5, and
  // the single run 0x83 yields 4 of 8 pixels.
  struct {
    const char* name;
    Bytes file;
  } cases[] = {
      {"one byte", {0}},
      {"JPEG mark alone", {0xFF, 0xD8, 0xFF, 0, 0}},
      {"a text", samples::Writer().text("this is a text file that has nothing to do with pictures").bytes},
      {"PNG without its end", cutPng},
      {"PNG with a damaged header", hugePng},
      {"gzip without content", samples::gzip({})},
      {"TIFF without pixels", samples::tiff(2, 1, {})},
      {"TGA without its last pixel", samples::tga({2, 24, 2, 1, {1, 2, 3, 4, 5}})},
      {"TGA whose runs end early", samples::tga({10, 24, 8, 1, {0x83, 1, 2, 3}})},
      {"TGA with a palette", samples::tga({1, 8, 2, 1, {0, 0}})},
      {"WebP header alone", samples::Writer().text("RIFF").u32(9).text("WEBPVP8L").u32(1).u8(0).bytes},
  };
  for (auto& c : cases) {
    SCOPED_TRACE(c.name);
    EXPECT_FALSE(read(c.file));
  }
  EXPECT_FALSE(RefPtr<Image>::adopt(new Image)->initWithImageData(nullptr, 4));
}

// Four pixels of 4 bytes need 16 bytes, so 15 is one too few, and a side of 0 is refused whatever
// the length. All three calls use one image, which shows that a refusal leaves it fit for a later
// try.
TEST(Image, RawDataMustCoverThePicture) {
  auto image = RefPtr<Image>::adopt(new Image);
  Bytes pixels(16, 7);
  EXPECT_FALSE(image->initWithRawData(pixels.data(), 15, 2, 2));
  EXPECT_FALSE(image->initWithRawData(pixels.data(), 16, 0, 2));
  ASSERT_TRUE(image->initWithRawData(pixels.data(), 16, 2, 2));
  EXPECT_EQ(pixelsOf(*image), pixels);
  EXPECT_FALSE(image->hasPremultipliedAlpha());
}
// The last extension decides, in either case of letters: "a.JPG.png" becomes a PNG. A JPEG comes
// back as RGB even when toRGB is false.
TEST(Image, SavedFilesHaveTheFormatOfTheirName) {
  std::string folder = std::filesystem::temp_directory_path() / "image-test-XXXXXX";
  // mkdtemp replaces the X letters in place, so it needs the string's own writable buffer, and
  // folder then holds the real name.
  ASSERT_TRUE(mkdtemp(folder.data()));
  auto image = read(samples::png({2, 1, 8, samples::RGBA, {200, 100, 50, 128, 10, 20, 30, 255}}));
  struct {
    const char* name;
    bool toRGB;
    Image::Format type;
    PixelFormat format;
    // First pixel after reading back; empty means not compared. The image in memory holds 100, 50,
    // 25 with alpha 128. Reading multiplies by alpha again, so the PNG with alpha must store
    // straight colours, while the one without alpha stores the multiplied ones.
    Bytes first;
  } cases[] = {
      {"a.JPG.png", false, Image::Format::PNG, PixelFormat::RGBA8888, {100, 50, 25, 128}},
      {"b.PNG", true, Image::Format::PNG, PixelFormat::RGB888, {100, 50, 25}},
      {"c.jpeg", false, Image::Format::JPG, PixelFormat::RGB888, {}},
  };
  for (auto& c : cases) {
    SCOPED_TRACE(c.name);
    std::string path = folder + "/" + c.name;
    ASSERT_TRUE(image->saveToFile(path, c.toRGB));
    auto saved = RefPtr<Image>::adopt(new Image);
    ASSERT_TRUE(saved->initWithImageFile(path));
    EXPECT_EQ(saved->getFileType(), c.type);
    EXPECT_EQ(saved->getRenderFormat(), c.format);
    for (std::size_t i = 0; i < c.first.size(); ++i) EXPECT_NEAR(saved->getData()[i], c.first[i], 1);
  }
  // Saving reports failure for a folder that does not exist, for a path that is not absolute and
  // for an image that was never filled.
  EXPECT_FALSE(image->saveToFile(folder + "/missing/a.png"));
  EXPECT_FALSE(image->saveToFile("relative.png"));
  EXPECT_FALSE(RefPtr<Image>::adopt(new Image)->saveToFile(folder + "/empty.png"));
  std::filesystem::remove_all(folder);
}

// Each pass writes 64 scans, one for each coefficient. 64 scans must still be read and 128 must
// not, so the loader's limit has to lie between them.
TEST(Image, AJpegOfTooManyScansIsRefused) {
  EXPECT_TRUE(read(samples::jpeg(2, 1, 1, {10, 200}, 1)));
  EXPECT_FALSE(read(samples::jpeg(2, 1, 1, {10, 200}, 2)));
}
