#include "engine/foundation/text/utf.h"

#include <algorithm>
#include <bit>
#include <cstring>

namespace engine {

using enum ConversionResult;

namespace {

bool isHighSurrogate(char32_t unit) { return unit >= 0xD800 && unit < 0xDC00; }
bool isLowSurrogate(char32_t unit) { return unit >= 0xDC00 && unit < 0xE000; }
bool isSurrogate(char32_t unit) { return isHighSurrogate(unit) || isLowSurrogate(unit); }

// ---- One character: the position moves on only with success. Reading expects at least one unit ----

ConversionResult read(const char*& at, const char* end, char32_t& character, ConversionFlags = {}) {
  const auto lead = static_cast<unsigned char>(*at);
  const int length = std::clamp(std::countl_one(lead), 1, 6);
  if (length > end - at) return SOURCE_CUT;
  if (length > 4 || (length == 1 && lead >= 0x80)) return ILLEGAL;
  character = length == 1 ? lead : lead & (0x7F >> length);
  for (int i = 1; i < length; ++i) {
    if ((at[i] & 0xC0) != 0x80) return ILLEGAL;
    character = character << 6 | (at[i] & 0x3F);
  }
  constexpr char32_t lowest[] = {0, 0, 0x80, 0x800, 0x10000};  // of each length; below it, the form is too long
  if (character < lowest[length] || character > 0x10FFFF || isSurrogate(character)) return ILLEGAL;
  at += length;
  return DONE;
}

ConversionResult read(const char16_t*& at, const char16_t* end, char32_t& character, ConversionFlags flags) {
  character = *at;
  if (isHighSurrogate(character) && at + 1 == end) return SOURCE_CUT;
  if (isHighSurrogate(character) && isLowSurrogate(at[1]))
    character = 0x10000 + ((character - 0xD800) << 10) + (*++at - 0xDC00);
  else if (isSurrogate(character) && flags == ConversionFlags::STRICT)
    return ILLEGAL;
  ++at;
  return DONE;
}

bool write(char32_t character, char*& at, char* end) {
  int following = character < 0x80 ? 0 : character < 0x800 ? 1 : character < 0x10000 ? 2 : 3;
  if (following >= end - at) return false;
  *at++ = char((following ? 0xFF80 >> following & 0xFF : 0) | character >> (6 * following));
  while (following-- > 0) *at++ = char(0x80 | (character >> (6 * following) & 0x3F));
  return true;
}

bool write(char32_t character, char16_t*& at, char16_t* end) {
  const bool pair = character >= 0x10000;
  if (end - at < (pair ? 2 : 1)) return false;
  if (pair) *at++ = char16_t(0xD800 + ((character - 0x10000) >> 10));
  *at++ = char16_t(pair ? 0xDC00 + (character & 0x3FF) : character);
  return true;
}

bool write(char32_t character, char32_t*& at, char32_t* end) {
  if (at == end) return false;
  *at++ = character;
  return true;
}

template <class From, class To>
ConversionResult convert(const From*& source, const From* sourceEnd, To*& target, To* targetEnd,
                         ConversionFlags flags) {
  for (const From* next = source; source < sourceEnd; source = next) {
    char32_t character;
    if (const auto result = read(next, sourceEnd, character, flags); result != DONE) return result;
    if (!write(character, target, targetEnd)) return TARGET_FULL;
  }
  return DONE;
}

template <class Unit>
bool convertWhole(std::string_view utf8, char*& target, const char*& fault) {
  const char* source = utf8.data();
  auto* units = reinterpret_cast<Unit*>(target);
  const bool good = convert(source, source + utf8.size(), units, units + utf8.size(), {}) == DONE;
  if (good)
    target = reinterpret_cast<char*>(units);
  else
    fault = source;
  return good;
}

}  // namespace

// ---- Piece by piece ----

ConversionResult utf16ToUtf8(const char16_t*& source, const char16_t* sourceEnd, char*& target, char* targetEnd,
                             ConversionFlags flags) {
  return convert(source, sourceEnd, target, targetEnd, flags);
}
ConversionResult utf8ToUtf16(const char*& source, const char* sourceEnd, char16_t*& target, char16_t* targetEnd,
                             ConversionFlags flags) {
  return convert(source, sourceEnd, target, targetEnd, flags);
}
ConversionResult utf8ToUtf32(const char*& source, const char* sourceEnd, char32_t*& target, char32_t* targetEnd,
                             ConversionFlags flags) {
  return convert(source, sourceEnd, target, targetEnd, flags);
}

// ---- Form ----

bool isLegalUtf8Sequence(const char* bytes, std::size_t length) {
  const char* end = bytes + length;
  char32_t character;
  return length && read(bytes, end, character) == DONE && bytes == end;
}

bool isLegalUtf8Text(const char*& position, const char* end) {
  for (char32_t character; position < end;)
    if (read(position, end, character) != DONE) return false;
  return true;
}

int utf8CharacterCount(const char* text) {
  if (!text) return 0;
  const char* end = text + std::strlen(text);
  int count = 0;
  for (char32_t character; text < end; ++count)
    if (read(text, end, character) != DONE) return 0;
  return count;
}

// ---- Whole texts ----

bool utf8ToWide(unsigned unitWidth, std::string_view utf8, char*& target, const char*& fault) {
  if (unitWidth == 1) return convertWhole<char>(utf8, target, fault);
  if (unitWidth == 2) return convertWhole<char16_t>(utf8, target, fault);
  if (unitWidth == 4) return convertWhole<char32_t>(utf8, target, fault);
  fault = utf8.data();
  return false;
}

bool utf16StringToUtf8(std::u16string_view utf16, std::string& out) {
  std::u16string swapped;
  if (utf16.starts_with(u'\xFFFE')) {
    for (char16_t unit : utf16) swapped += char16_t(unit << 8 | unit >> 8);
    utf16 = swapped;
  }
  if (utf16.starts_with(u'\xFEFF')) utf16.remove_prefix(1);
  out.resize(utf16.size() * 3);  // a pair of units makes four bytes
  const char16_t* source = utf16.data();
  char* target = out.data();
  const bool good = utf16ToUtf8(source, source + utf16.size(), target, target + out.size()) == DONE;
  out.resize(good ? std::size_t(target - out.data()) : 0);
  return good;
}

}  // namespace engine
