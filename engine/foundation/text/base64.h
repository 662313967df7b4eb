// Decoding of base64 text (RFC 4648).
#pragma once
#include <string_view>

#include "engine/foundation/base/Data.h"

namespace engine {

// Skips what is no base64 digit and stops at the padding. Unpadded digits of an incomplete group are dropped; a group
// of one digit with padding is an error, which is logged and gives a Data without bytes.
Data base64Decode(std::string_view text);
// The same into the caller's memory. Expects room for three quarters of the text's length. 0, or 1 for that error.
int base64DecodeInto(std::string_view text, unsigned char* bytes, std::size_t& size);

}  // namespace engine
