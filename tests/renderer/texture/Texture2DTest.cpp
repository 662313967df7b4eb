/*
 * Fills textures from raw bytes, images, container files and text, and checks the result mostly by
 * drawing it and reading the window back. The fixture supplies one new texture with smoothing
 * turned off, so its pixels appear as flat blocks of colour. Other tests look at the size and
 * format the texture reports, also after calls that fail. The last test needs no window, since it
 * converts pixel data in memory.
 */
#include "engine/renderer/texture/Texture2D.h"

#include "engine/director/Director.h"
#include "engine/foundation/base/RefPtr.h"
#include "engine/renderer/gl/GLStateCache.h"
#include "engine/renderer/image/Image.h"
#include "kit/drive.h"
#include "tests/renderer/image/samples.h"
#include "tests/support/EngineTest.h"

using engine::Color4B;
using engine::Image;
using engine::PixelFormat;
using engine::RefPtr;
using engine::Size;
using engine::Texture2D;
using samples::Bytes;

class TextureTest : public EngineTest {
 protected:
  // The member is declared further down but is already set when this body runs. With smoothing,
  // the colours read back would be mixed with their neighbours.
  TextureTest() { texture->setAliasTexParameters(); }

  bool fill(PixelFormat format, int width, int height, const Bytes& data) {
    return texture->initWithData(data.data(), std::ptrdiff_t(data.size()), format, width, height);
  }

  // The colours of the first row, drawn in a window of 480 x 320.
  std::vector<Color4B> drawnRow() {
    frame();
    texture->drawInRect({0, 0, 480, 320});
    std::vector<Color4B> row;
    int width = texture->getPixelsWide();
    for (int x = 0; x < width; ++x) {
      // This is the middle of each pixel's block: a width of 3 gives x = 80, 240 and 400.
      auto [r, g, b, a] = kit::drive::readPixel((2 * x + 1) * 480 / (2 * width), 319);
      row.emplace_back(r, g, b, a);
    }
    return row;
  }

  RefPtr<Texture2D> texture = RefPtr<Texture2D>::adopt(new Texture2D);
};

static RefPtr<Image> rawImage(int width, int height, const Bytes& rgba, bool premultiplied = false) {
  auto image = RefPtr<Image>::adopt(new Image);
  image->initWithRawData(rgba.data(), std::ptrdiff_t(rgba.size()), width, height, 8, premultiplied);
  return image;
}

TEST_F(TextureTest, RowsOfAnyLengthArriveInEveryFormat) {
  auto word = [](unsigned first, unsigned second, unsigned third) {
    return samples::Writer().u16(first, second, third).bytes;
  };
  // Packed formats widen their bits to 0..255. The grey 0x632C holds 12, 25 and 12 in 5, 6 and 5
  // bits, which become 99, 101 and 99; in RGBA4444 a 6 becomes 6 * 17 = 102.
  struct {
    PixelFormat format;
    Bytes row;  // red, grey, black: three pixels, so that no row ends at a multiple of 4 bytes
    Color4B expected[2];
  } cases[] = {
      {PixelFormat::RGB888, {255, 0, 0, 99, 99, 99, 0, 0, 0}, {{255, 0, 0, 255}, {99, 99, 99, 255}}},
      {PixelFormat::RGB565, word(0xF800, 0x632C, 0), {{255, 0, 0, 255}, {99, 101, 99, 255}}},
      {PixelFormat::RGBA4444, word(0xF00F, 0x666F, 0xF), {{255, 0, 0, 255}, {102, 102, 102, 255}}},
      {PixelFormat::RGB5A1, word(0xF801, 0x6319, 1), {{255, 0, 0, 255}, {99, 99, 99, 255}}},
      {PixelFormat::I8, {76, 99, 0}, {{76, 76, 76, 255}, {99, 99, 99, 255}}},
  };
  for (auto& c : cases) {
    SCOPED_TRACE(int(c.format));
    Bytes data = c.row;
    // Row padding matters only from the second row on. With GL's default alignment of 4, a second
    // RGB888 row would be looked for at byte 12 instead of 9.
    data.insert(data.end(), c.row.begin(), c.row.end());
    ASSERT_TRUE(fill(c.format, 3, 2, data));
    auto row = drawnRow();
    EXPECT_COLOR(c.expected[0], row[0]);
    EXPECT_COLOR(c.expected[1], row[1]);

    // The second pixel's place gets the first one.
    ASSERT_TRUE(texture->updateWithData(c.row.data(), 1, 0, 1, 1));
    EXPECT_COLOR(c.expected[0], drawnRow()[1]);
  }
  // Starting at 2 with a width of 2 would reach column 4 of a texture 3 wide, so the update is
  // refused.
  EXPECT_FALSE(texture->updateWithData(cases[0].row.data(), 2, 0, 2, 1));
}

TEST_F(TextureTest, DataThatEndsEarlyGivesEmptyPixels) {
  // Three pixels need 9 bytes and 4 are given. The second pixel gets its red from the fourth byte
  // and zeros for the rest; the third is all zeros, which shows as opaque black in a format
  // without alpha.
  ASSERT_TRUE(fill(PixelFormat::RGB888, 3, 1, {255, 0, 0, 255}));
  auto row = drawnRow();
  EXPECT_COLOR(Color4B(255, 0, 0, 255), row[0]);
  EXPECT_COLOR(Color4B(255, 0, 0, 255), row[1]);
  EXPECT_COLOR(Color4B(0, 0, 0, 255), row[2]);
  EXPECT_TRUE(texture->initWithData(nullptr, 0, PixelFormat::RGBA8888, 5, 5));
}

TEST_F(TextureTest, AFailureLeavesTheFormerSize) {
  // This sets the state that all the failing calls below must leave alone.
  ASSERT_TRUE(fill(PixelFormat::I8, 3, 1, Bytes(3)));
  EXPECT_FALSE(fill(PixelFormat::ETC, 4, 4, Bytes(8)));
  EXPECT_FALSE(fill(PixelFormat::PVRTC4, 8, 8, Bytes(32)));  // not on this GPU
  // Short data alone is accepted, so it is the width of 1048576 that makes this fail.
  EXPECT_FALSE(fill(PixelFormat::I8, 1 << 20, 1, Bytes(3)));
  EXPECT_FALSE(texture->initWithImage(nullptr));
  EXPECT_EQ(texture->getPixelsWide(), 3);
  EXPECT_EQ(texture->getPixelFormat(), PixelFormat::I8);
  EXPECT_STREQ(texture->getStringForFormat(), "I8");
}

TEST_F(TextureTest, ImagesTakeTheDefaultFormatUnlessTheyCannot) {
  auto image = rawImage(2, 1, {200, 100, 50, 128, 0, 0, 0, 0}, true);
  ASSERT_TRUE(texture->initWithImage(image));
  EXPECT_EQ(texture->getPixelFormat(), PixelFormat::RGBA8888);
  EXPECT_TRUE(texture->hasPremultipliedAlpha());
  // The default is static, so it applies to textures in general and not just to this one.
  Texture2D::setDefaultAlphaPixelFormat(PixelFormat::RGBA4444);
  ASSERT_TRUE(texture->initWithImage(image));
  EXPECT_EQ(texture->getPixelFormat(), PixelFormat::RGBA4444);
  EXPECT_EQ(texture->getBitsPerPixelForFormat(), 16u);
  // Four bits keep the nearest multiple of 17: 200, 100 and 50 become 204, 102 and 51. The colours
  // are premultiplied, so over black they are shown without being darkened by alpha.
  EXPECT_COLOR(Color4B(204, 102, 51, 255), drawnRow()[0]);
  // Pixels cannot be converted to this format, and the fallback is RGBA8888 even though the
  // default is still RGBA4444.
  ASSERT_TRUE(texture->initWithImage(image, PixelFormat::PVRTC4));
  EXPECT_EQ(texture->getPixelFormat(), PixelFormat::RGBA8888);
}

TEST_F(TextureTest, AChangeReachesItsTextureWhileAnotherUnitIsInUse) {
  fill(PixelFormat::RGBA8888, 1, 1, {255, 0, 0, 255});
  auto other = RefPtr<Texture2D>::adopt(new Texture2D);
  const Bytes green = {0, 255, 0, 255}, blue = {0, 0, 255, 255};
  other->initWithData(green.data(), 4, PixelFormat::RGBA8888, 1, 1);
  // The order matters: unit 0 holds `texture`, then unit 1 becomes the active one with `other`. An
  // update that trusted the remembered binding of unit 0 without switching back would write the
  // blue into `other`.
  engine::GL::bindTexture2D(texture->getName());
  engine::GL::bindTexture2DN(1, other->getName());
  texture->updateWithData(blue.data(), 0, 0, 1, 1);
  EXPECT_COLOR(Color4B::BLUE, drawnRow()[0]);
}

TEST_F(TextureTest, LevelsOfAContainerAreAllUploaded) {
  auto image = RefPtr<Image>::adopt(new Image);
  // The bytes are three levels in a row: 4 x 2 takes eight, 2 x 1 takes two and 1 x 1 takes one.
  Bytes file = samples::pvr3(4, 2, 0x080000006C, 3, {9, 9, 9, 9, 9, 9, 9, 9, 120, 120, 200});
  ASSERT_TRUE(image->initWithImageData(file.data(), std::ptrdiff_t(file.size())));
  ASSERT_TRUE(texture->initWithImage(image, PixelFormat::RGB888));
  EXPECT_TRUE(texture->hasMipmaps());
  // The container's own format is kept, although RGB888 was asked for.
  EXPECT_EQ(texture->getPixelFormat(), PixelFormat::I8);
  frame();
  texture->drawInRect({0, 0, 2, 1});  // half the size: the second level
  EXPECT_EQ(kit::drive::readPixel(0, 0)[0], 120);
}

TEST_F(TextureTest, APictureWhoseSmallerCopiesStopEarlyIsShown) {
  auto image = RefPtr<Image>::adopt(new Image);
  // A full set for 4 x 2 has three levels and this file ends after two. GL treats such a texture
  // as incomplete under a mipmap filter unless the highest level is limited, so the picture is
  // checked with both filter settings.
  const Bytes file = samples::pvr3(4, 2, 0x080000006C, 2, {99, 99, 99, 99, 99, 99, 99, 99, 120, 120});
  ASSERT_TRUE(image->initWithImageData(file.data(), std::ptrdiff_t(file.size())));
  ASSERT_TRUE(texture->initWithImage(image));
  EXPECT_COLOR(Color4B(99, 99, 99, 255), drawnRow()[0]);
  texture->setAntiAliasTexParameters();
  EXPECT_COLOR(Color4B(99, 99, 99, 255), drawnRow()[0]);
}

TEST_F(TextureTest, SizesInPointsFollowTheContentScale) {
  ASSERT_TRUE(fill(PixelFormat::A8, 100, 50, Bytes(5000)));
  // The scale affects only the size in points: 100 x 50 pixels at 2 pixels per point are 50 x 25.
  director->setContentScaleFactor(2);
  EXPECT_EQ(texture->getContentSize(), Size(50, 25));
  EXPECT_EQ(texture->getContentSizeInPixels(), Size(100, 50));
}

TEST_F(TextureTest, ATextIsDrawnIntoItsBox) {
  ASSERT_TRUE(texture->initWithString("Hi", "", 24, Size(60, 40)));
  EXPECT_EQ(texture->getPixelsWide(), 60);
  EXPECT_EQ(texture->getPixelsHigh(), 40);
  EXPECT_TRUE(texture->hasPremultipliedAlpha());
  EXPECT_FALSE(texture->initWithString("", "", 24));
  EXPECT_FALSE(texture->initWithString("Hi", "", 24, Size(), engine::TextHAlignment::LEFT, engine::TextVAlignment(7)));
}

TEST(PixelConversion, DataThatIsNotConvertedIsHandedBackItself) {
  using engine::PixelFormat, engine::Texture2D;
  const unsigned char grey[] = {7, 9};
  unsigned char* out;
  std::ptrdiff_t length;
  // Nothing needs converting, so `out` is the input itself and must not be freed.
  EXPECT_EQ(PixelFormat::I8,
            Texture2D::convertDataToFormat(grey, 2, PixelFormat::I8, PixelFormat::AUTO, &out, &length));
  EXPECT_EQ(grey, out);
  ASSERT_EQ(PixelFormat::AI88,
            Texture2D::convertDataToFormat(grey, 2, PixelFormat::I8, PixelFormat::AI88, &out, &length));
  // Each grey byte is followed by a full alpha of 255, so two pixels take 4 bytes, or 32 bits.
  EXPECT_EQ((std::vector<unsigned char>{7, 255, 9, 255}), std::vector(out, out + length));
  EXPECT_EQ(length * 8, 2 * Texture2D::getPixelFormatInfoMap().at(PixelFormat::AI88).bitsPerPixel);
  // After a real conversion the buffer is a new one that the caller has to free.
  std::free(out);
}
