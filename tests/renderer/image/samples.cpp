/*
 * Builds complete image files as byte arrays, so that tests need no files on disk. Headers of
 * simple containers are written field by field through Writer, while zlib, libjpeg and libwebp do
 * the compression. Sizes and pixels are taken as given and not checked against each other, which
 * lets tests make files with too little data.
 */
#include "tests/renderer/image/samples.h"

#include <cstdio>
#include <cstdlib>
// jpeglib.h needs FILE declared before it.
#include <jpeglib.h>
#include <webp/encode.h>
#include <zlib.h>

namespace samples {

// The length counts the content alone, but the checksum covers name and content. The file must be
// set to big-endian, as PNG demands; body only receives plain bytes, so its order does not matter.
static void chunk(Writer& file, std::string_view name, const Bytes& content) {
  Writer body;
  body.text(name).add(content);
  file.u32(content.size()).add(body.bytes).u32(crc32(0, body.bytes.data(), uInt(body.bytes.size())));
}

Bytes png(const Png& picture) {
  Writer filtered;
  // The length of a row follows from the data, so every depth and colour type works. The rows must
  // divide evenly by the height, or the loop below would step past the end without meeting it.
  std::size_t rowLength = picture.rows.size() / std::size_t(picture.height);
  for (auto row = picture.rows.begin(); row != picture.rows.end(); row += std::ptrdiff_t(rowLength))
    filtered.u8(0).add(Bytes(row, row + std::ptrdiff_t(rowLength)));
  // This is the upper limit for the packed size. compress() replaces it with the real one, to
  // which the buffer is then cut.
  uLongf length = compressBound(uLong(filtered.bytes.size()));
  Bytes packed(length);
  compress(packed.data(), &length, filtered.bytes.data(), uLong(filtered.bytes.size()));
  packed.resize(length);

  Writer file{.order = std::endian::big}, header{.order = std::endian::big};
  file.text("\x89PNG\r\n\x1A\n");
  header.u32(picture.width, picture.height).u8(picture.depth, picture.color, 0, 0, 0);
  chunk(file, "IHDR", header.bytes);
  // PNG prescribes this order: the palette before its transparency, and both before the pixels.
  if (!picture.palette.empty()) chunk(file, "PLTE", picture.palette);
  if (!picture.transparency.empty()) chunk(file, "tRNS", picture.transparency);
  chunk(file, "IDAT", packed);
  chunk(file, "IEND", {});
  return file.bytes;
}

// Common part of the two public functions. Four channels are taken as inks, and passes above 0
// replace the usual coding by a progressive one with a script of its own.
static Bytes jpeg(int width, int height, int channels, const Bytes& pixels, int passes, bool marked) {
  jpeg_compress_struct jpeg;
  jpeg_error_mgr errors;
  jpeg.err = jpeg_std_error(&errors);
  jpeg_create_compress(&jpeg);
  unsigned char* buffer = nullptr;
  unsigned long length = 0;
  jpeg_mem_dest(&jpeg, &buffer, &length);
  jpeg.image_width = JDIMENSION(width);
  jpeg.image_height = JDIMENSION(height);
  jpeg.input_components = channels;
  jpeg.in_color_space = channels == 1 ? JCS_GRAYSCALE : channels == 3 ? JCS_RGB : JCS_CMYK;
  jpeg_set_defaults(&jpeg);
  if (channels == 4) jpeg_set_colorspace(&jpeg, marked ? JCS_YCCK : JCS_CMYK);
  // Has to follow the colour space call, which sets this flag itself and would switch the marker
  // on for plain CMYK.
  jpeg.write_Adobe_marker = marked;
  jpeg_set_quality(&jpeg, 100, TRUE);
  std::vector<jpeg_scan_info> scans;
  // Every scan carries one coefficient of component 0, which is why this suits grey only. With 2
  // passes the first 64 scans send the values without their lowest bit and the next 64 add that
  // bit. The list must outlive the compression, as the library keeps a pointer to it.
  for (int bit = passes - 1; bit >= 0; --bit)
    for (int frequency = 0; frequency < 64; ++frequency)
      scans.push_back({1, {0}, frequency, frequency, bit == passes - 1 ? 0 : bit + 1, bit});
  jpeg.scan_info = passes ? scans.data() : nullptr;
  jpeg.num_scans = int(scans.size());
  jpeg_start_compress(&jpeg, TRUE);
  while (jpeg.next_scanline < jpeg.image_height) {
    // The library's type asks for writable rows, though it only reads them when compressing.
    auto* row = const_cast<JSAMPROW>(pixels.data() + jpeg.next_scanline * std::size_t(width * channels));
    jpeg_write_scanlines(&jpeg, &row, 1);
  }
  jpeg_finish_compress(&jpeg);
  jpeg_destroy_compress(&jpeg);
  Bytes file(buffer, buffer + length);
  std::free(buffer);
  return file;
}

Bytes jpeg(int width, int height, int channels, const Bytes& pixels, int passes) {
  return jpeg(width, height, channels, pixels, passes, false);
}
Bytes inkJpeg(int width, int height, const Bytes& pixels, bool marked) {
  return jpeg(width, height, 4, pixels, 0, marked);
}

// Lossless, so that a test can demand exact colours.
Bytes webp(int width, int height, const Bytes& rgba) {
  std::uint8_t* buffer = nullptr;
  std::size_t length = WebPEncodeLosslessRGBA(rgba.data(), width, height, width * 4, &buffer);
  Bytes file(buffer, buffer + length);
  WebPFree(buffer);
  return file;
}

Bytes tiff(int width, int height, const Bytes& pixels) {
  // 4 bytes for 2 x 1 pixels mean grey with alpha, 8 mean RGBA.
  const int channels = int(pixels.size()) / (width * height);
  enum { SHORT = 3, LONG = 4 };
  Writer file;
  // The directory starts at 8, and its count, 11 entries of 12 bytes and closing link end at 146.
  // There lies the table of sample sizes, 8 bytes long, and the pixels begin at 154. The constant
  // must match the number of entry() calls below, whose tags have to rise.
  constexpr int entries = 11, directory = 8, after = directory + 2 + entries * 12 + 4;
  file.text("II*").u8(0).u32(directory).u16(entries);
  auto entry = [&](int tag, int type, int count, int value) { file.u16(tag, type).u32(count, value); };
  entry(256, LONG, 1, width);
  entry(257, LONG, 1, height);
  // Two sizes of 16 bits fit into the entry itself, as 8 and 8 in 0x80008. Four do not, so the
  // entry then points to the table.
  entry(258, SHORT, channels, channels == 2 ? 0x80008 : after);  // bits of each sample
  entry(259, SHORT, 1, 1);                                       // not compressed
  entry(262, SHORT, 1, channels / 2);                            // grey or RGB
  entry(273, LONG, 1, after + 8);
  entry(277, SHORT, 1, channels);
  entry(278, LONG, 1, height);
  entry(279, LONG, 1, int(pixels.size()));
  entry(284, SHORT, 1, 1);
  entry(338, SHORT, 1, 2);  // the last sample is straight alpha
  return file.u32(0).u16(8, 8, 8, 8).add(pixels).bytes;
}

Bytes tga(const Tga& picture) {
  Writer file;
  // The padding fills the palette and origin fields with zeros. Size, depth and flags complete the
  // 18 bytes of header, and the id comes between header and pixels.
  file.u8(picture.id.size(), 0, picture.type).padTo(12);
  file.u16(picture.width, picture.height).u8(picture.depth, (picture.topFirst ? 32 : 0) | picture.alphaBits);
  return file.add(picture.id).add(picture.pixels).bytes;
}

Bytes pvr2(int width, int height, int format, const Bytes& data) {
  Writer file;
  // Height comes before width. The mark has to lie at byte 44, so that the header ends at its
  // stated 52.
  file.u32(52, height, width, 0, format, data.size()).padTo(44);
  return file.text("PVR!").u32(1).add(data).bytes;
}

Bytes pvr3(int width, int height, std::uint64_t format, int levels, const Bytes& data, bool premultiplied) {
  Writer file;
  // The last 4 is the length of the metadata that follows the header and must match the text
  // "meta".
  file.text("PVR\x03").u32(premultiplied ? 2 : 0).u64(format).u32(0, 0, height, width, 1, 1, 1, levels, 4);
  return file.text("meta").add(data).bytes;
}

Bytes pkm(int width, int height, const Bytes& blocks) {
  Writer file{.order = std::endian::big};
  // The size in whole blocks comes first, then the real one: 7 is stored as 8 and 7.
  file.text("PKM 10").u16(0, (width + 3) / 4 * 4, (height + 3) / 4 * 4, width, height);
  return file.add(blocks).bytes;
}

Bytes dds(int width, int height, std::string_view code, int levels, const Bytes& blocks) {
  Writer file;
  // The code has its place at byte 84, and the blocks start at 128.
  file.text("DDS ").u32(124, 0, height, width, 0, 0, levels).padTo(84);
  return file.text(code).padTo(128).add(blocks).bytes;
}

Bytes ktx(int width, int height, unsigned format, const std::vector<Bytes>& levels) {
  Writer file;
  // The last 8 is the length of the key text below. Each level is then preceded by its size; no
  // padding is added, so sizes should be multiples of 4.
  file.text("\xABKTX 11\xBB\r\n\x1A\n").u32(0x04030201, 0, 1, 0, format, 0, width, height, 0, 0, 1, levels.size(), 8);
  file.text("key=val ");
  for (auto& level : levels) file.u32(level.size()).add(level);
  return file.bytes;
}

Bytes gzip(const Bytes& content) {
  z_stream stream{};
  // Adding 16 to the window bits makes zlib write a gzip header and trailer instead of its own.
  deflateInit2(&stream, Z_BEST_COMPRESSION, Z_DEFLATED, 15 + 16, 8, Z_DEFAULT_STRATEGY);
  Bytes packed(deflateBound(&stream, uLong(content.size())) + 32);
  stream.next_in = const_cast<Bytef*>(content.data());
  stream.avail_in = uInt(content.size());
  stream.next_out = packed.data();
  stream.avail_out = uInt(packed.size());
  // One call finishes the stream because the output buffer was sized for the worst case.
  deflate(&stream, Z_FINISH);
  packed.resize(stream.total_out);
  deflateEnd(&stream);
  return packed;
}

}  // namespace samples
