// XXTEA, as script archives and enciphered files use it: the text's length travels inside, so that decryption knows
// whether the key was right.
#pragma once
#include <cstdint>
#include <optional>
#include <span>
#include <string_view>
#include <vector>

namespace engine {

using Bytes = std::vector<std::uint8_t>;

// Of a key, the first 16 bytes count; a shorter one is filled up with zeros.
Bytes xxtea_encrypt(std::span<const std::uint8_t> text, std::string_view key);
std::optional<Bytes> xxtea_decrypt(std::span<const std::uint8_t> cipher, std::string_view key);  // none for a wrong key

}  // namespace engine
