/*
 * Checks the decoders for compressed and plain GPU textures in memory, without a window. The first
 * half wraps data in PVR, DDS, PKM and KTX containers and looks at the format, the lengths of the
 * levels and the refusal of files that cannot be right. The second half hands single blocks of
 * S3TC, ATITC, ETC1 and PVRTC to their decoders and compares pixels with values that can be worked
 * out by hand. The blocks are built so that a wrong bit position, order or mode gives another
 * colour.
 */
#include <gtest/gtest.h>

#include "engine/renderer/image/blocks.h"
#include "engine/renderer/image/decoders.h"
#include "tests/renderer/image/samples.h"

using engine::BlockAlpha;
using engine::DecodedImage;
using engine::PixelFormat;
using samples::Bytes;

// The two differ in the first field, which decides whether PVRTC data stays compressed or is
// unpacked to RGBA8888.
static constexpr engine::PvrOptions plainGpu = {false, false, true, false}, pvrtcGpu = {true, false, true, false};

static Bytes pixel(const Bytes& pixels, std::size_t index) {
  return {pixels.begin() + std::ptrdiff_t(4 * index), pixels.begin() + std::ptrdiff_t(4 * index + 4)};
}

// ---- Levels ----

TEST(GpuContainers, PlainLevelsDownToOnePixelAreReadFromTheirPlaces) {
  Bytes data;
  // Levels of 4 x 2, 2 x 1 and 1 x 1 pixels take 8, 2 and 1 bytes and are filled with 1, 2 and 3,
  // so that a level read from a wrong place shows.
  for (int level = 0; int pixels : {8, 2, 1}) data.insert(data.end(), std::size_t(pixels), std::uint8_t(++level));
  DecodedImage old, recent, padded;
  ASSERT_TRUE(engine::decodePvr(samples::pvr2(4, 2, 0x16, data), plainGpu, old));
  // After the 8 bytes of the first level one is left, but the second would need 2.
  ASSERT_TRUE(engine::decodePvr(samples::pvr2(4, 2, 0x16, Bytes(9)), plainGpu, padded));
  EXPECT_EQ(padded.levelLengths.size(), 1u);  // one byte is no second level
  ASSERT_TRUE(engine::decodePvr(samples::pvr3(4, 2, 0x080000006C, 3, data), plainGpu, recent));
  for (auto* image : {&old, &recent}) {
    EXPECT_EQ(image->format, PixelFormat::I8);
    EXPECT_EQ(image->levelLengths, (std::vector<std::size_t>{8, 2, 1}));
    EXPECT_EQ(image->data, data);
  }
}

TEST(GpuContainers, PvrtcStaysAsItIsWhereTheGpuKnowsIt) {
  Bytes data(3 * 32, 9);  // at least 2 x 2 blocks for each of 8 x 8, 4 x 4 and 2 x 2 pixels
  DecodedImage kept, unpacked;
  ASSERT_TRUE(engine::decodePvr(samples::pvr2(8, 8, 0x19, data), pvrtcGpu, kept));
  EXPECT_EQ(kept.format, PixelFormat::PVRTC4A);
  EXPECT_EQ(kept.levelLengths, (std::vector<std::size_t>{32, 32, 32}));
  ASSERT_TRUE(engine::decodePvr(samples::pvr2(8, 8, 0x19, data), plainGpu, unpacked));
  EXPECT_EQ(unpacked.format, PixelFormat::RGBA8888);
  // Unpacked, the levels take 4 bytes a pixel: 8 x 8 gives 256, 4 x 4 gives 64 and 2 x 2 gives 16.
  EXPECT_EQ(unpacked.levelLengths, (std::vector<std::size_t>{256, 64, 16}));
}

TEST(GpuContainers, AFileCutByAFewBytesLoadsAndOneThatPromisesTooMuchDoesNot) {
  DecodedImage cut;
  // 61 of 64 bytes are there: byte 60 is the last one from the file, and the rest is filled with
  // 0.
  Bytes data(4 * 4 * 4 - 3, 9);
  ASSERT_TRUE(engine::decodePvr(samples::pvr3(4, 4, 0x0808080861626772, 1, data), plainGpu, cut));
  EXPECT_EQ(cut.data.size(), 64u);
  EXPECT_EQ(cut.data[60], 9);
  EXPECT_EQ(cut.data[61], 0);

  // One DXT1 block of 8 bytes covers 4 x 4 pixels, so a file with two levels would need 16. The
  // case of 17 levels does bring all its bytes, so that it is the count that gets refused.
  Bytes block(8, 0);
  struct {
    const char* name;
    bool (*decode)(engine::Bytes, DecodedImage&);
    Bytes file;
  } cases[] = {
      {"sides beyond all textures", engine::decodeDds, samples::dds(1 << 20, 4, "DXT1", 1, block)},
      {"a side of 0", engine::decodeDds, samples::dds(0, 4, "DXT1", 1, block)},
      {"17 levels", engine::decodeDds, samples::dds(4, 4, "DXT1", 17, Bytes(17 * 8))},
      {"a level behind the end", engine::decodeDds, samples::dds(4, 4, "DXT1", 2, block)},
      {"an unknown code", engine::decodeDds, samples::dds(4, 4, "DX10", 1, Bytes(16))},
      {"no blocks", engine::decodePkm, samples::pkm(4, 4, {})},
      {"no levels", engine::decodeKtx, samples::ktx(4, 4, 0x8C92, {})},
      {"an unknown format", engine::decodeKtx, samples::ktx(4, 4, 0x8D64, {block})},
  };
  for (auto& c : cases) {
    DecodedImage out;
    EXPECT_FALSE(c.decode(c.file, out)) << c.name;
  }
}

TEST(GpuContainers, PkmHeadersMustFitTheirPicture) {
  // A side of 6 is padded to 8, which makes 2 x 2 blocks of 8 bytes.
  Bytes file = samples::pkm(6, 6, Bytes(32));
  EXPECT_TRUE(engine::isValidPKMHeader(file));
  // This is the low byte of the padded width; 10 would be a whole block more than the 8 that a
  // width of 6 needs.
  file[9] = 10;  // padded by 4
  EXPECT_FALSE(engine::isValidPKMHeader(file));
  EXPECT_FALSE(engine::isValidPKMHeader(Bytes(file.begin(), file.begin() + 12)));
}

// ---- Blocks ----

static Bytes colorBlock(unsigned c0, unsigned c1, unsigned indices) {
  return samples::Writer().u16(c0, c1).u32(indices).bytes;
}

TEST(GpuBlocks, S3tcAndAtitcMixTheirColours) {
  constexpr unsigned black = 0, white = 0xFFFF, red = 0xF800, greenGrey = 0x07E0;
  // In S3TC the order of the two colours picks the mode: with the larger first, index 3 is a
  // mixture, otherwise it is transparent. In ATITC the top bit of the first colour does this,
  // hence 0x7FFF against 0xFFFF. Red and blue have five bits and end at 248, so half of white is
  // 124, 127, 124.
  struct {
    const char* name;
    decltype(&engine::decodeS3TC) decode;
    unsigned c0, c1, index;
    Bytes expected;
  } cases[] = {
      {"the larger colour first: one third", engine::decodeS3TC, white, black, 3, {81, 83, 81, 255}},
      {"the smaller colour first: half", engine::decodeS3TC, black, white, 2, {124, 127, 124, 255}},
      {"the smaller colour first: nothing", engine::decodeS3TC, black, white, 3, {0, 0, 0, 0}},
      {"red", engine::decodeS3TC, red, black, 0, {248, 0, 0, 255}},
      {"green", engine::decodeS3TC, greenGrey, black, 0, {0, 255, 0, 255}},
      {"ATITC between", engine::decodeATITC, 0x7FFF, black, 1, {162, 167, 162, 255}},
      {"ATITC second colour", engine::decodeATITC, 0, white, 3, {248, 255, 248, 255}},
      {"ATITC dark mode, black", engine::decodeATITC, 0xFFFF, black, 0, {0, 0, 0, 0}},
      {"ATITC dark mode, difference", engine::decodeATITC, 0xFFFF, white, 1, {186, 191, 186, 255}},
  };
  for (auto& c : cases) {
    SCOPED_TRACE(c.name);
    Bytes pixels(64);
    // Indices take 2 bits a pixel, so a shift by 10 reaches pixel 5, in the second row and column.
    // A mistake in either direction would miss it.
    c.decode(colorBlock(c.c0, c.c1, c.index << 10), pixels.data(), 4, 4, BlockAlpha::NONE);
    EXPECT_EQ(pixel(pixels, 5), c.expected);
  }
}

TEST(GpuBlocks, AlphaComesFromItsOwnPart) {
  auto alphaOf = [](std::uint64_t alpha, BlockAlpha kind) {
    Bytes pixels(64);
    engine::decodeS3TC(samples::Writer().u64(alpha).add(colorBlock(0, 0, 0)).bytes, pixels.data(), 4, 4, kind);
    return int(pixels[7]);  // the second pixel's
  };
  // Explicit alpha has 4 bits a pixel, so the 7 in 0x70 belongs to the second; times 17 it spreads
  // 0 to 15 over 0 to 255.
  EXPECT_EQ(alphaOf(0x70, BlockAlpha::EXPLICIT), 7 * 17);
  // Two end values of 8 bits come first, then 3 bits a pixel, which puts the second pixel's index
  // at bit 19.
  auto code = [](int a0, int a1, std::uint64_t index) { return std::uint64_t(a0 | a1 << 8) | index << 19; };
  EXPECT_EQ(alphaOf(code(255, 0, 1), BlockAlpha::INTERPOLATED), 0);
  // With the larger end first there are seven steps: 255 * 6 / 7 is 218. Otherwise there are five,
  // so 255 / 5 gives 51, and the indices 6 and 7 mean 0 and 255. Equal ends belong to the second
  // kind.
  EXPECT_EQ(alphaOf(code(255, 0, 2), BlockAlpha::INTERPOLATED), 218);
  EXPECT_EQ(alphaOf(code(0, 255, 2), BlockAlpha::INTERPOLATED), 51);
  EXPECT_EQ(alphaOf(code(0, 255, 7), BlockAlpha::INTERPOLATED), 255);
  EXPECT_EQ(alphaOf(code(128, 128, 6), BlockAlpha::INTERPOLATED), 0);
}

TEST(GpuBlocks, SidesThatAreNoMultipleOfABlockAreCut) {
  Bytes blocks;  // a different colour in each of 2 x 2 blocks
  for (unsigned color : {0xF800, 0x07E0, 0x001F, 0xFFFF}) {
    Bytes block = colorBlock(color, 0, 0);
    blocks.insert(blocks.end(), block.begin(), block.end());
  }
  // Just large enough for 6 x 5 pixels: the right blocks may write two columns and the lower ones
  // one row.
  Bytes pixels(6 * 5 * 4);
  engine::decodeS3TC(blocks, pixels.data(), 6, 5, BlockAlpha::NONE);
  EXPECT_EQ(pixel(pixels, 0), (Bytes{248, 0, 0, 255}));
  EXPECT_EQ(pixel(pixels, 4), (Bytes{0, 255, 0, 255}));
  EXPECT_EQ(pixel(pixels, 4 * 6), (Bytes{0, 0, 248, 255}));
  EXPECT_EQ(pixel(pixels, 4 * 6 + 5), (Bytes{248, 255, 248, 255}));
}

TEST(GpuBlocks, Etc1HalvesHaveTheirOwnColourAndTable) {
  // Left half: 0x88 + 2; right half: 0x44 with table 7, index 3, so 183 less.
  Bytes block = samples::Writer{.order = std::endian::big}.u32(0x84848400 | 7 << 2).u32(0xFF00FF00).bytes;
  Bytes pixels(4 * 4 * 3), differential(4 * 4 * 3);
  engine::decodeETC1(block, pixels.data(), 4, 4);
  EXPECT_EQ(pixels[0], 0x8A);
  // 0x44 is 68, and 183 less is held at 0.
  EXPECT_EQ(pixels[3 * 3], 0);
  // Differential and flipped: 16 of 31 above, 4 less below.
  block = samples::Writer{.order = std::endian::big}.u32(0x84848400 | 3).u32(0).bytes;
  engine::decodeETC1(block, differential.data(), 4, 4);
  // 0x84 is 10000 and 100 in bits. The 16 widens to 0x84; 100 means -4, and the 12 that results
  // widens to 0x63.
  EXPECT_EQ(differential[0], 0x84 + 2);
  EXPECT_EQ(differential[3 * 8], 0x63 + 2);

  Bytes packed(2 * 3, 0xEE);  // two rows of one pixel, a byte apart
  // With 2 bytes a pixel and rows 3 bytes apart, the filler 0xEE must survive. The grey 0x86
  // becomes 16, 33, 16 in 5, 6 and 5 bits, which is 0x8430, low byte first.
  EXPECT_EQ(0, engine::decodeETC1(block, packed.data(), 1, 2, 2, 3));
  EXPECT_EQ(packed, (Bytes{0x30, 0x84, 0xEE, 0x30, 0x84, 0xEE}));
  EXPECT_EQ(-1, engine::decodeETC1(block, packed.data(), 1, 1, 4));
}

// ---- PVRTC ----

static Bytes pvrtcPicture(std::uint32_t modulation, std::uint32_t colors, int width, int height, bool twoBits) {
  samples::Writer blocks;
  int columns = std::max(width / (twoBits ? 8 : 4), 2), rows = std::max(height / 4, 2);
  // PVRTC blends the colours of neighbouring blocks, so equal blocks keep that out of the result
  // and leave the modulation to be tested.
  for (int i = 0; i < columns * rows; ++i) blocks.u32(modulation, colors);
  Bytes pixels(std::size_t(width * height * 4));
  engine::decodePVRTC(blocks.bytes, pixels.data(), width, height, twoBits);
  return pixels;
}

TEST(GpuBlocks, PvrtcWeighsBetweenItsTwoPictures) {
  constexpr std::uint32_t blackToWhite = 0xFFFF8000, alphaMode = 1;
  Bytes pixels = pvrtcPicture(0b11100100, blackToWhite, 8, 8, false);  // the codes 0 to 3
  EXPECT_EQ(pixel(pixels, 0), (Bytes{0, 0, 0, 255}));
  // The codes weigh 0, 3/8, 5/8 and 1, and 255 * 3 / 8 is 95. In the other mode both middle codes
  // mean a half, and code 2 also sets alpha to 0.
  EXPECT_EQ(pixel(pixels, 1), (Bytes{95, 95, 95, 255}));
  EXPECT_EQ(pixel(pixels, 2), (Bytes{159, 159, 159, 255}));
  EXPECT_EQ(pixel(pixels, 3), (Bytes{255, 255, 255, 255}));
  pixels = pvrtcPicture(0b11100100, blackToWhite | alphaMode, 8, 8, false);
  EXPECT_EQ(pixel(pixels, 1), (Bytes{127, 127, 127, 255}));
  EXPECT_EQ(pixel(pixels, 2), (Bytes{127, 127, 127, 0}));

  pixels = pvrtcPicture(0b10, blackToWhite, 16, 8, true);  // a bit for each pixel
  EXPECT_EQ(pixel(pixels, 0), (Bytes{0, 0, 0, 255}));
  EXPECT_EQ(pixel(pixels, 1), (Bytes{255, 255, 255, 255}));
  pixels = pvrtcPicture(0xFFFFFFFF, blackToWhite | alphaMode, 16, 8, true);  // codes for half of them
  EXPECT_EQ(pixel(pixels, 0), (Bytes{255, 255, 255, 255}));
  // This pixel has no code of its own and takes the mean of its neighbours, which are all white.
  EXPECT_EQ(pixel(pixels, 1), (Bytes{255, 255, 255, 255}));
}

TEST(GpuBlocks, PvrtcBlocksLieInTheirTwistedOrderAndBlendSmoothly) {
  // 4 x 2 blocks; only the one in column 1, row 0 is white: number 2, since columns take the odd bits.
  samples::Writer blocks;
  // Modulation 0 shows just the first colour, in the low 16 bits: 0xFFFE is white with the mode
  // bit left at 0, and 0x8000 is opaque black.
  for (int i = 0; i < 8; ++i) blocks.u32(0, i == 2 ? 0x0000FFFE : 0x00008000);
  Bytes pixels(16 * 8 * 4);
  engine::decodePVRTC(blocks.bytes, pixels.data(), 16, 8, false);
  // The white block covers columns 4 to 7 and has its full colour at column 6. The centres beside
  // it are at 2 and 10, so black is reached there, and column 4 gets half.
  EXPECT_EQ(pixel(pixels, 2 * 16 + 6), (Bytes{255, 255, 255, 255}));  // its centre
  EXPECT_EQ(pixel(pixels, 2 * 16 + 4)[0], 127);                       // half way to the next one
  EXPECT_EQ(pixel(pixels, 2 * 16 + 2)[0], 0);
  EXPECT_EQ(pixel(pixels, 2 * 16 + 10)[0], 0);
}
