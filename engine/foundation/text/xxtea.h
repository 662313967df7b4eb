// XXTEA, the cipher of script archives, enciphered files and enciphered textures.
#pragma once
#include <array>
#include <cstdint>
#include <optional>
#include <span>
#include <string_view>
#include <vector>

namespace engine {

using Bytes = std::vector<std::uint8_t>;
using XxteaKey = std::array<std::uint32_t, 4>;

// The text's length travels inside, so that decryption knows whether the key was right. Of a key, the first 16 bytes
// count; a shorter one is filled up with zeros.
Bytes xxtea_encrypt(std::span<const std::uint8_t> text, std::string_view key);
std::optional<Bytes> xxtea_decrypt(std::span<const std::uint8_t> cipher, std::string_view key);  // none for a wrong key

void xxtea_encrypt(std::span<std::uint32_t> words, const XxteaKey& key);  // the bare cipher, in place

}  // namespace engine
