#include "engine/foundation/text/StringUtils.h"

#include <algorithm>
#include <cstdarg>
#include <cstdio>
#include <optional>
#include <string_view>
#include <utility>

namespace engine::StringUtils {

std::string format(const char* format, ...) {
  constexpr int mostCharacters = 102399;
  char small[256];
  va_list arguments, again;
  va_start(arguments, format);
  va_copy(again, arguments);
  int length = std::clamp(std::vsnprintf(small, sizeof small, format, arguments), 0, mostCharacters);
  std::string text;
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

// Takes one character off the front; nothing when it is not well-formed (Unicode Standard, table 3-7).
static std::optional<char32_t> takeCharacter(std::string_view& utf8) {
  auto byte = [&utf8](std::size_t i) { return i < utf8.size() ? static_cast<unsigned char>(utf8[i]) : 0u; };
  char32_t lead = byte(0);
  std::size_t length = lead < 0x80 ? 1 : lead < 0xC2 ? 0 : lead < 0xE0 ? 2 : lead < 0xF0 ? 3 : lead < 0xF5 ? 4 : 0;
  if (length == 0 || length > utf8.size()) return std::nullopt;
  char32_t character = length == 1 ? lead : lead & (0x7F >> length);
  for (std::size_t i = 1; i < length; ++i) {
    if ((byte(i) & 0xC0) != 0x80) return std::nullopt;
    character = character << 6 | (byte(i) & 0x3F);
  }
  constexpr char32_t lowest[] = {0, 0, 0x80, 0x800, 0x10000};  // of each length; below it, the form is too long
  if (character < lowest[length] || character > 0x10FFFF || (character >= 0xD800 && character < 0xE000))
    return std::nullopt;
  utf8.remove_prefix(length);
  return character;
}

bool convertUtf8ToUtf16(const std::string& utf8, std::u16string& out) {
  std::u16string utf16;
  utf16.reserve(utf8.size());
  std::string_view rest = utf8;
  while (!rest.empty()) {
    std::optional<char32_t> character = takeCharacter(rest);
    if (!character) return false;
    if (*character < 0x10000) {
      utf16 += char16_t(*character);
    } else {
      utf16 += char16_t(0xD800 + ((*character - 0x10000) >> 10));
      utf16 += char16_t(0xDC00 + (*character & 0x3FF));
    }
  }
  utf16.resize(std::min(utf16.size(), utf16.find(u'\0')));
  out = std::move(utf16);
  return true;
}

static void appendUtf8(std::string& utf8, char32_t character) {
  if (character < 0x80) {
    utf8 += char(character);
    return;
  }
  int following = character < 0x800 ? 1 : character < 0x10000 ? 2 : 3;
  utf8 += char((0xFF80 >> following & 0xFF) | character >> (6 * following));
  while (following-- > 0) utf8 += char(0x80 | (character >> (6 * following) & 0x3F));
}

bool convertUtf16ToUtf8(const std::u16string& utf16, std::string& out) {
  out.clear();
  bool swapped = utf16.starts_with(u'\xFFFE');
  auto unit = [&](std::size_t i) -> char32_t {
    if (i >= utf16.size()) return 0;
    return swapped ? char16_t(utf16[i] << 8 | utf16[i] >> 8) : utf16[i];
  };
  for (std::size_t i = unit(0) == 0xFEFF ? 1 : 0; i < utf16.size(); ++i) {
    char32_t character = unit(i);
    if (character >= 0xD800 && character < 0xE000) {
      char32_t low = unit(i + 1);
      if (character >= 0xDC00 || low < 0xDC00 || low >= 0xE000) {
        out.clear();
        return false;
      }
      character = 0x10000 + ((character - 0xD800) << 10) + (low - 0xDC00);
      ++i;
    }
    appendUtf8(out, character);
  }
  return true;
}

int countUtf8Characters(const std::string& utf8) {
  int count = 0;
  for (std::string_view rest = utf8.c_str(); !rest.empty(); ++count)
    if (!takeCharacter(rest)) return 0;
  return count;
}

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
