/*
 * Inflates zlib and gzip streams into a buffer that grows as needed, and CCZ containers into one
 * sized by their header. An enciphered container is first copied and deciphered with a key stream
 * made from the key last set. Results leave through Output, which frees its memory unless Data
 * takes it over.
 */
#include "engine/foundation/text/ZipUtils.h"

#include <zlib.h>

#include <algorithm>
#include <cstdlib>
#include <cstring>
#include <limits>
#include <mutex>
#include <utility>
#include <vector>

#include "engine/foundation/base/ByteReader.h"
#include "engine/foundation/text/xxtea.h"
#include "engine/foundation/text/zipEntry.h"

namespace engine::ZipUtils {

using Bytes = std::span<const std::uint8_t>;

static bool startsWith(Bytes bytes, const char* magic, std::size_t length) {
  return bytes.size() >= length && std::memcmp(bytes.data(), magic, length) == 0;
}

bool isGZipData(Bytes bytes) { return startsWith(bytes, "\x1F\x8B", 2); }

bool isCCZData(Bytes bytes) {
  return bytes.size() >= 16 && (startsWith(bytes, "CCZ!", 4) || startsWith(bytes, "CCZp", 4));
}

// ---- zlib and gzip ----

namespace {

// A growing buffer from malloc that Data can take over.
struct Output {
  std::size_t size;
  unsigned char* bytes = nullptr;

  explicit Output(std::size_t size) : size(size), bytes(static_cast<unsigned char*>(std::malloc(size))) {}
  ~Output() { std::free(bytes); }

  bool resize(std::size_t wanted) {
    if (wanted > mostInflatedBytes) return false;
    // If realloc fails, the old block stays valid and the destructor still frees it. At least 1
    // byte is requested because a size of 0 may give null.
    auto* moved = static_cast<unsigned char*>(std::realloc(bytes, std::max<std::size_t>(wanted, 1)));
    if (!moved) return false;
    bytes = moved;
    size = wanted;
    return true;
  }
  Data take() {
    Data data;
    // Leaves null behind, so the destructor does not free what Data now owns.
    data.fastSet(std::exchange(bytes, nullptr), std::ptrdiff_t(size));
    return data;
  }
};

}  // namespace

Data inflateMemory(Bytes bytes) { return inflateMemoryWithSizeHint(bytes, 256 * 1024); }

Data inflateMemoryWithSizeHint(Bytes bytes, std::size_t expectedSize) {
  Output output(std::clamp<std::size_t>(expectedSize, 1024, mostInflatedBytes));
  z_stream stream{};
  constexpr int anyHeader = 15 + 32;  // the largest window; zlib or gzip
  // inflateInit2 comes last so that an early return leaves no stream to end.
  if (!output.bytes || bytes.size() > std::numeric_limits<uInt>::max() || inflateInit2(&stream, anyHeader) != Z_OK)
    return Data();
  stream.next_in = const_cast<Bytef*>(bytes.data());
  stream.avail_in = uInt(bytes.size());

  std::size_t done = 0;
  int result = Z_OK;
  while (result == Z_OK) {
    // Stopping here leaves the result at Z_OK, not Z_STREAM_END, so the partial output is thrown
    // away. Doubling keeps the number of reallocations low.
    if (done == output.size && !output.resize(2 * output.size)) break;
    stream.next_out = output.bytes + done;
    stream.avail_out = uInt(output.size - done);
    result = inflate(&stream, Z_NO_FLUSH);  // Z_BUF_ERROR: the input ends too early
    done = output.size - stream.avail_out;
  }
  inflateEnd(&stream);
  return result == Z_STREAM_END && output.resize(done) ? output.take() : Data();
}

// ---- CCZ ----

namespace {

constexpr std::size_t keyStreamWords = 1024;

struct Cipher {
  std::mutex lock;  // the loader thread unpacks textures too
  XxteaKey key{};
  std::vector<std::uint32_t> stream;  // empty until it is needed
} cipher;

// Every one of the first 512 words is enciphered, after that one in 64.
void decipher(std::span<std::uint8_t> bytes) {
  std::lock_guard guard(cipher.lock);
  // Made once for each key and kept, under the lock, for later containers.
  if (cipher.stream.empty()) {  // what the cipher makes of zeros
    cipher.stream.resize(keyStreamWords);
    xxtea_encrypt(cipher.stream, cipher.key);
  }
  std::size_t keyIndex = 0;
  // With 640 words this changes words 0 to 511, then 512 and 576: 514 in all. One to three bytes
  // left over at the end stay as they are.
  for (std::size_t word = 0; word < bytes.size() / 4; word += word < 512 ? 1 : 64) {
    std::uint32_t value;
    // memcpy, because the words need not be aligned.
    std::memcpy(&value, &bytes[4 * word], 4);
    value ^= cipher.stream[keyIndex++ % keyStreamWords];
    std::memcpy(&bytes[4 * word], &value, 4);
  }
}

}  // namespace

void setCCZKey(const std::array<std::uint32_t, 4>& key) {
  std::lock_guard guard(cipher.lock);
  cipher.key = key;
  // Without this, decipher() would go on using the stream of the old key.
  cipher.stream.clear();
}

Data inflateCCZData(Bytes bytes) {
  if (!isCCZData(bytes)) return Data();
  std::vector<std::uint8_t> plain;
  bool enciphered = bytes[3] == 'p';
  if (enciphered) {
    // The input is read-only, so deciphering works on a copy, which must live as long as bytes
    // points to it.
    plain.assign(bytes.begin(), bytes.end());
    // The first 12 bytes are not enciphered, but the length after them is.
    decipher(std::span(plain).subspan(12));
    bytes = plain;
  }

  ByteReader header(bytes, std::endian::big);
  header.skip(4);
  unsigned compression = header.u16(), version = header.u16();
  header.skip(4);
  std::size_t length = header.u32();
  if (compression != 0 || version > (enciphered ? 0u : 2u) || length > mostInflatedBytes) return Data();

  Output output(std::max<std::size_t>(length, 1));
  uLongf inflated = length;
  // The compressed data starts after the 16 header bytes. If more comes out than the header
  // promised, uncompress fails.
  if (!output.bytes || uncompress(output.bytes, &inflated, bytes.data() + 16, bytes.size() - 16) != Z_OK) return Data();
  return output.resize(inflated) ? output.take() : Data();  // a header may promise more than comes
}

}  // namespace engine::ZipUtils
