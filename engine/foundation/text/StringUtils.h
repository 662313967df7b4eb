// Formatting into a string, and the tests and conversions that labels and text fields need for UTF-8 and UTF-16 text.
#pragma once
#include <string>
#include <vector>

namespace engine::StringUtils {

// Like printf; cut after 102,399 bytes.
[[gnu::format(printf, 1, 2)]] std::string format(const char* format, ...);

// ---- Conversion: false for text that is not well-formed; a 0 ends UTF-8 input early ----
bool convertUtf8ToUtf16(const std::string& utf8, std::u16string& out);   // out stays as it is on failure
bool convertUtf16ToUtf8(const std::u16string& utf16, std::string& out);  // reads and drops a byte-order mark
int countUtf8Characters(const std::string& utf8);                        // 0 when it is not well-formed

// ---- Characters ----
bool isUnicodeWhiteSpace(char16_t unit);
bool isCjkCharacter(char16_t unit);
void trimTrailingUnicodeSpaces(std::vector<char16_t>& text);
int lastIndexNotEqual(const std::vector<char16_t>& text, char16_t unit);  // -1: there is none

}  // namespace engine::StringUtils
