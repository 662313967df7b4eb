// The numbers and texts of a ".ccbi" document, one after the other. After a read that can't be sound all reads give 0
// or the empty text, and the first reason stays: a caller may read a whole entry and ask ok() once.
#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/foundation/base/ByteReader.h"

namespace scenebuilder {

class DocumentStream {
 public:
  void open(std::span<const std::uint8_t> document);  // from its start, without strings; the caller keeps the bytes
  bool atEnd() const { return bytes.left() == 0; }

  // ---- Failure ----
  bool ok() const { return !failure && bytes.ok(); }
  void fail(const std::string& reason);
  std::string getFailure() const;  // Expects !ok()

  // ---- Numbers ----
  bool getBit();  // the lowest of a byte comes first
  int readInt(bool isSigned);
  int readCount();  // of things that follow; fails when so many can't fit into the rest
  std::uint8_t readByte() { return failure ? 0 : bytes.u8(); }
  bool readBool() { return readByte(); }
  float readFloat();

  // ---- Texts ----
  std::string readUTF8();
  bool readStringCache();
  const std::string& readCachedString();  // stays until the next open()

 private:
  engine::ByteReader bytes{{}};
  unsigned bits = 0;  // what is left of the byte that getBit is in
  int bitsLeft = 0;
  std::vector<std::string> stringCache;
  std::optional<std::string> failure;  // another one than the end of the bytes
};

}  // namespace scenebuilder
