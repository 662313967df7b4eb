#include "engine/foundation/text/xxtea.h"

#include <algorithm>

namespace engine {

namespace {

using Words = std::vector<std::uint32_t>;
constexpr std::uint32_t delta = 0x9E3779B9;

XxteaKey keyOf(std::string_view text) {
  XxteaKey key{};
  for (std::size_t i = 0; i < std::min<std::size_t>(text.size(), 16); ++i)
    key[i / 4] |= std::uint32_t(std::uint8_t(text[i])) << 8 * (i % 4);
  return key;
}
Words wordsOf(std::span<const std::uint8_t> bytes) {  // the last one filled up with zeros
  Words words((bytes.size() + 3) / 4);
  for (std::size_t i = 0; i < bytes.size(); ++i) words[i / 4] |= std::uint32_t(bytes[i]) << 8 * (i % 4);
  return words;
}
Bytes bytesOf(const Words& words, std::size_t size) {
  Bytes bytes(size);
  for (std::size_t i = 0; i < size; ++i) bytes[i] = std::uint8_t(words[i / 4] >> 8 * (i % 4));
  return bytes;
}

std::uint32_t mix(std::uint32_t y, std::uint32_t z, std::uint32_t sum, std::uint32_t key) {
  return (((z >> 5) ^ (y << 2)) + ((y >> 3) ^ (z << 4))) ^ ((sum ^ y) + (key ^ z));
}

}  // namespace

void xxtea_encrypt(std::span<std::uint32_t> words, const XxteaKey& key) {
  const std::size_t count = words.size();
  if (count < 2) return;
  std::uint32_t sum = 0, previous = words.back();
  for (std::size_t cycles = 6 + 52 / count; cycles--;) {
    sum += delta;
    for (std::size_t i = 0; i < count; ++i)
      previous = words[i] += mix(words[(i + 1) % count], previous, sum, key[(i & 3) ^ (sum >> 2 & 3)]);
  }
}

Bytes xxtea_encrypt(std::span<const std::uint8_t> text, std::string_view keyText) {
  Words words = wordsOf(text);
  words.push_back(std::uint32_t(text.size()));
  xxtea_encrypt(words, keyOf(keyText));
  return bytesOf(words, words.size() * 4);
}

std::optional<Bytes> xxtea_decrypt(std::span<const std::uint8_t> cipher, std::string_view keyText) {
  if (cipher.size() <= 4) return {};
  const XxteaKey key = keyOf(keyText);
  Words words = wordsOf(cipher);
  const std::size_t count = words.size();
  std::uint32_t next = words.front();
  for (std::uint32_t sum = std::uint32_t(6 + 52 / count) * delta; sum; sum -= delta) {
    for (std::size_t i = count; i--;)
      next = words[i] -= mix(next, words[(i + count - 1) % count], sum, key[(i & 3) ^ (sum >> 2 & 3)]);
  }
  const std::size_t size = words.back();
  if (size + 7 < count * 4 || size + 4 > count * 4) return {};
  return bytesOf(words, size);
}

}  // namespace engine
