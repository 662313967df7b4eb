// Conversions between UTF-8, UTF-16 and UTF-32 in the caller's memory, and the tests of UTF-8's form (Unicode Standard,
// table 3-7). For whole strings StringUtils is handier.
#pragma once
#include <cstddef>
#include <string>
#include <string_view>

namespace engine {

enum class ConversionResult { DONE, SOURCE_CUT, TARGET_FULL, ILLEGAL };
enum class ConversionFlags { STRICT, LENIENT };  // LENIENT encodes half a surrogate pair; illegal UTF-8 never passes

// ---- Piece by piece: source and target move on, up to the character that could not be converted ----
ConversionResult utf16ToUtf8(const char16_t*& source, const char16_t* sourceEnd, char*& target, char* targetEnd,
                             ConversionFlags flags = ConversionFlags::STRICT);
ConversionResult utf8ToUtf16(const char*& source, const char* sourceEnd, char16_t*& target, char16_t* targetEnd,
                             ConversionFlags flags = ConversionFlags::STRICT);
ConversionResult utf8ToUtf32(const char*& source, const char* sourceEnd, char32_t*& target, char32_t* targetEnd,
                             ConversionFlags flags = ConversionFlags::STRICT);

// ---- Form ----
bool isLegalUtf8Sequence(const char* bytes, std::size_t length);  // exactly one character
bool isLegalUtf8Text(const char*& position, const char* end);     // moves on over all that is legal
int utf8CharacterCount(const char* text);                         // 0 when it is not well-formed

// ---- Whole texts ----
// Into units of 1, 2 or 4 bytes. Expects aligned room for as many of them as the text has bytes. Moves `target` behind
// them, or on failure sets `fault` to where the text goes wrong.
bool utf8ToWide(unsigned unitWidth, std::string_view utf8, char*& target, const char*& fault);
bool utf16StringToUtf8(std::u16string_view utf16, std::string& out);  // reads and drops a byte-order mark

}  // namespace engine
