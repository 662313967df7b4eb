/*
 * Builds formatted strings, converts between UTF-8 and UTF-16, and classifies single UTF-16 units.
 * The conversions lean on the utf helpers; the trimming and searching functions work on a vector
 * of units from its end.
 */
#include "engine/foundation/text/StringUtils.h"

#include <algorithm>
#include <cstdarg>
#include <cstdio>
#include <utility>

#include "engine/foundation/text/utf.h"

namespace engine::StringUtils {

std::string format(const char* format, ...) {
  constexpr int mostCharacters = 102399;
  char small[256];
  va_list arguments, again;
  va_start(arguments, format);
  // The first vsnprintf uses up its argument list, so a second pass needs its own copy.
  va_copy(again, arguments);
  // vsnprintf returns the length the full text needs, even if it did not fit. A negative result,
  // an error, becomes 0 and so an empty string.
  int length = std::clamp(std::vsnprintf(small, sizeof small, format, arguments), 0, mostCharacters);
  std::string text;
  // 255 characters and the terminator just fill the buffer; 256 need the second pass.
  if (std::size_t(length) < sizeof small) {
    text.assign(small, std::size_t(length));
  } else {
    text.resize(std::size_t(length));
    std::vsnprintf(text.data(), std::size_t(length) + 1, format, again);
  }
  va_end(again);
  va_end(arguments);
  return text;
}

// ---- Conversion ----

bool convertUtf8ToUtf16(const std::string& utf8, std::u16string& out) {
  // UTF-16 never takes more units than UTF-8 takes bytes: three bytes become one unit, four become
  // two.
  std::u16string utf16(utf8.size(), u'\0');
  const char* source = utf8.data();
  char16_t* target = utf16.data();
  if (utf8ToUtf16(source, source + utf8.size(), target, target + utf16.size()) != ConversionResult::DONE) return false;
  // Going through c_str() drops the unused zeros at the end.
  out = utf16.c_str();
  return true;
}

bool convertUtf16ToUtf8(const std::u16string& utf16, std::string& out) { return utf16StringToUtf8(utf16, out); }

int countUtf8Characters(const std::string& utf8) { return utf8CharacterCount(utf8.c_str()); }

// ---- Characters ----

bool isUnicodeWhiteSpace(char16_t unit) {
  return (unit >= 0x0009 && unit <= 0x000D) || unit == 0x0020 || unit == 0x0085 || unit == 0x00A0 || unit == 0x1680 ||
         (unit >= 0x2000 && unit <= 0x200A) || unit == 0x2028 || unit == 0x2029 || unit == 0x202F || unit == 0x205F ||
         unit == 0x3000;
}

bool isCjkCharacter(char16_t unit) {
  constexpr std::pair<char16_t, char16_t> blocks[] = {{0x2E80, 0x2FDF}, {0x2FF0, 0x30FF}, {0x3100, 0x31BF},
                                                      {0x31C0, 0x4DFF}, {0x4E00, 0x9FBF}, {0xAC00, 0xD7AF},
                                                      {0xF900, 0xFAFF}, {0xFE30, 0xFE4F}};
  // Looks at one unit, so characters written as surrogate pairs are not matched.
  return std::ranges::any_of(blocks, [unit](auto& block) { return unit >= block.first && unit <= block.second; });
}

void trimTrailingUnicodeSpaces(std::vector<char16_t>& text) {
  while (!text.empty() && isUnicodeWhiteSpace(text.back())) text.pop_back();
}

int lastIndexNotEqual(const std::vector<char16_t>& text, char16_t unit) {
  int i = int(text.size()) - 1;
  while (i >= 0 && text[std::size_t(i)] == unit) --i;
  return i;
}

}  // namespace engine::StringUtils
