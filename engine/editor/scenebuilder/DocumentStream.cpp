/*
 * Decodes the packed numbers and the length-prefixed texts of a document from one byte cursor.
 * Integers are read bit by bit, and counts, string indices and some floats build on them. The
 * string table has to be read after open() and before an index into it. A failed read leaves the
 * stream failed until the next open().
 */
#include "engine/editor/scenebuilder/DocumentStream.h"

#include <iterator>

#include "engine/editor/LoadBudget.h"

namespace scenebuilder {

void DocumentStream::open(std::span<const std::uint8_t> document) {
  *this = DocumentStream();
  bytes = engine::ByteReader(document);
}

// ---- Failure ----

void DocumentStream::fail(const std::string& reason) {
  if (ok()) failure = reason;
}

std::string DocumentStream::getFailure() const { return failure.value_or("it ends too early"); }

// ---- Numbers ----

bool DocumentStream::getBit() {
  if (bitsLeft == 0) {
    bits = readByte();
    bitsLeft = 8;
  }
  const bool bit = bits & 1;
  bits >>= 1;
  --bitsLeft;
  return bit;
}

// So many zeros as there are digits behind the leading 1, then all digits from the highest.
int DocumentStream::readInt(bool isSigned) {
  // The byte 0x14 gives the bits 0 0 1 0 1: two digits, so code 5, which is 4 unsigned and 2
  // signed. Code 4 is -2 signed.
  int digits = 0;
  while (ok() && !getBit())
    if (++digits > 32) fail("a number is too long");
  std::int64_t code = 1;
  while (digits-- > 0) code = code * 2 + getBit();
  // Drops the rest of the last byte, as the next value starts on a whole one.
  bitsLeft = 0;
  if (!ok()) return 0;
  if (!isSigned) return int(code - 1);
  return int(code % 2 ? code / 2 : -(code / 2));
}

int DocumentStream::readCount() {
  const int count = readInt(false);
  // A number too large for int can turn up negative here.
  if (count < 0 || std::size_t(count) > bytes.left()) fail("it counts more than it holds");
  return ok() ? count : 0;
}

float DocumentStream::readFloat() {
  constexpr float common[] = {0, 1, -1, 0.5f};
  const std::size_t kind = readByte();
  if (kind < std::size(common)) return common[kind];
  return kind == std::size(common) ? float(readInt(true)) : bytes.f32();
}

// ---- Texts ----

std::string DocumentStream::readUTF8() {
  const std::size_t high = readByte();
  const std::string text = bytes.text(high * 256 + readByte());
  return text.substr(0, text.find('\0'));
}

bool DocumentStream::readStringCache() {
  for (int left = readCount(); left > 0 && ok(); --left) stringCache.push_back(readUTF8());
  return ok();
}

const std::string& DocumentStream::readCachedString() {
  static const std::string none;
  // A negative index becomes a huge unsigned one, so the one check below catches it too.
  const auto index = unsigned(readInt(false));
  if (index >= stringCache.size()) fail("it names a string that is not in its table");
  return ok() && engine::LoadBudget::takeText(stringCache[index].size()) ? stringCache[index] : none;
}

}  // namespace scenebuilder
