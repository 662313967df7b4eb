/*
 * Gathers four digits of 6 bits into a 24-bit group and writes it as three bytes. base64Decode
 * allocates the memory and hands it to Data, or frees it on an error; base64DecodeInto does the
 * decoding.
 */
#include "engine/foundation/text/base64.h"

#include <cstdint>
#include <cstdlib>

#include "engine/foundation/base/log.h"

namespace engine {

static int digitValue(char c) {  // -1: no base64 digit
  if (c >= 'A' && c <= 'Z') return c - 'A';
  if (c >= 'a' && c <= 'z') return c - 'a' + 26;
  if (c >= '0' && c <= '9') return c - '0' + 52;
  return c == '+' ? 62 : c == '/' ? 63 : -1;
}

Data base64Decode(std::string_view text) {
  Data data;
  // Rounded up to whole groups: 10 characters get room for 9 bytes.
  auto* bytes = static_cast<unsigned char*>(std::malloc((text.size() / 4 + 1) * 3));
  if (!bytes) return data;
  std::size_t size = 0;
  if (base64DecodeInto(text, bytes, size) == 0) {
    data.fastSet(bytes, std::ptrdiff_t(size));
  } else {
    log("Base64Utils: error decoding");
    std::free(bytes);
  }
  return data;
}

int base64DecodeInto(std::string_view text, unsigned char* bytes, std::size_t& size) {
  size = 0;
  std::uint32_t group = 0;
  int digits = 0;
  for (char c : text) {
    if (c == '=') {
      if (digits == 1) {
        log("base64Decode: encoding incomplete: at least 2 bits missing");
        return 1;
      }
      // Moves the digits to where a full group would have them. "TQ==" gives 19 and 16, so 1232
      // shifted by 12, whose top byte is 77, "M".
      group <<= 6 * (4 - digits);
      for (int i = 1; i < digits; ++i) bytes[size++] = static_cast<unsigned char>(group >> (24 - 8 * i));
      break;
    }
    int value = digitValue(c);
    if (value < 0) continue;
    group = group << 6 | std::uint32_t(value);
    if (++digits < 4) continue;
    for (int shift : {16, 8, 0}) bytes[size++] = static_cast<unsigned char>(group >> shift);
    group = 0;
    digits = 0;
  }
  return 0;
}

}  // namespace engine
