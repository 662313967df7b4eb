#include "kit/plistsize.h"

#include <cstdint>
#include <utility>

namespace kit {

namespace {

constexpr int mostLevels = 512;

// Just behind the first `end` from `at` on that is not in quotes; npos when there is none.
std::size_t behind(std::string_view text, std::size_t at, std::string_view end) {
  for (; at < text.size(); ++at) {
    if (text.substr(at).starts_with(end)) return at + end.size();
    if (text[at] == '"') at = text.find('"', at + 1);
    if (at == text.npos) break;
  }
  return text.npos;
}

// Walks a binary list as the library will unfold it, until the memory that a file of its size may take is used up.
class Unfolding {
 public:
  static constexpr std::size_t trailerSize = 32;

  explicit Unfolding(std::string_view file) : file(file), room((32 << 20) + objectSize * file.size()) {
    const std::size_t trailer = file.size() - trailerSize;
    offsetSize = number(trailer + 6, 1);
    referenceSize = number(trailer + 7, 1);
    root = number(trailer + 16, 8);
    offsets = number(trailer + 24, 8);
  }
  bool fits() { return fits(root, 0); }

 private:
  static constexpr std::uint64_t objectSize = 128;  // about what the library takes for each
  enum Kind { Data = 4, Ascii = 5, Utf16 = 6, Array = 10, Set = 12, Dictionary = 13 };

  std::uint64_t number(std::uint64_t at, std::uint64_t size) const {  // the highest byte first; 0 outside the file
    std::uint64_t value = 0;
    if (at < file.size())
      for (char byte : file.substr(at, size)) value = value << 8 | std::uint8_t(byte);
    return value;
  }

  bool take(std::uint64_t bytes) {
    if (bytes > room) return false;
    room -= bytes;
    return true;
  }

  bool fits(std::uint64_t object, int level) {
    if (level > mostLevels || !take(objectSize + level)) return false;  // as XML it is indented
    std::uint64_t at = number(offsets + object * offsetSize, offsetSize);
    const std::uint64_t marker = number(at++, 1), kind = marker >> 4;
    const bool flat = kind == Data || kind == Ascii || kind == Utf16;
    if (!flat && kind != Array && kind != Set && kind != Dictionary) return true;
    std::uint64_t count = marker & 15;
    if (count == 15) {  // the count follows, as a number with a marker of its own
      const std::uint64_t size = 1 << (number(at++, 1) & 15);
      if (size > 16) return false;
      count = number(at, size);
      at += size;
    }
    if (count > file.size()) return false;
    if (flat) return take(count * 2);
    if (kind == Dictionary) count *= 2;
    for (std::uint64_t i = 0; i < count; ++i)
      if (!fits(number(at + i * referenceSize, referenceSize), level + 1)) return false;
    return true;
  }

  const std::string_view file;
  std::uint64_t room;
  std::uint64_t offsetSize, referenceSize, root, offsets;
};

}  // namespace

bool isModestXmlPlist(std::string_view file) {
  int level = 0;
  for (std::size_t at = file.find('<'); at != file.npos; at = file.find('<', at)) {
    const std::string_view rest = file.substr(at);
    if (rest.starts_with("<!--")) {
      at = file.find("-->", at + 4);
    } else if (rest.starts_with("<![CDATA[")) {
      at = file.find("]]>", at);
    } else if (rest.starts_with("<?")) {
      at = behind(file, at, "?>");
    } else if (rest.starts_with("<!")) {
      const std::size_t end = behind(file, at, ">"), declarations = behind(file.substr(0, end), at, "[");
      at = declarations == file.npos ? end : behind(file, declarations, "]>");
    } else {
      const std::size_t begin = std::exchange(at, behind(file, at, ">"));
      // The library would take the name up to a 0 for the whole, and miss a quote behind it.
      if (rest.substr(0, at - begin).find('\0') != rest.npos) return false;
      if (rest.starts_with("</"))
        level -= level > 0;
      else if (at != file.npos && file[at - 2] != '/' && ++level > mostLevels)
        return false;
    }
  }
  return true;
}

bool isModestBinaryPlist(std::string_view file) {
  return file.size() >= Unfolding::trailerSize && Unfolding(file).fits();
}

}  // namespace kit
