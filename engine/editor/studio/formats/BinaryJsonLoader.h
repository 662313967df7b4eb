// The editor's binary JSON: a header, then a body, stored or deflated, of descriptors, node records and texts.
// `readBinaryBuffer` checks all that can be reached from the root, once, so that the nodes are then read in place
// without a test. Nothing is written: any thread may read. Readers walk it through JsonCursor.h.
#pragma once
#include <cstddef>
#include <cstdint>
#include <span>

#include "engine/foundation/base/Data.h"

namespace studio {

class BinaryJsonLoader;

// A record inside the loader's body, where it may stand at any address. Expects the loader that it came from.
class BinaryJsonNode {
 public:
  enum Type { NULL_VALUE, FALSE_VALUE, TRUE_VALUE, OBJECT, ARRAY, STRING, NUMBER };

  Type getType(const BinaryJsonLoader* loader) const;
  const char* getName(const BinaryJsonLoader* loader) const;
  const char* getValue(const BinaryJsonLoader* loader) const;  // every kind is a text; the string "null" is empty
  int getChildNum(const BinaryJsonLoader* loader) const;       // only objects and arrays have children
  const BinaryJsonNode* getChildArray(const BinaryJsonLoader* loader) const;  // null when there are none

 private:
  friend class BinaryJsonLoader;
  int objectIndex() const;
  int attributeIndex() const;
  int count() const { return bytes[4]; }
  std::uint32_t valueOffset() const;
  std::uint32_t childrenOffset() const;

  bool isDescribed() const { return objectIndex() >= 0 && attributeIndex() >= 0; }
  bool isPlain() const { return objectIndex() < 0 && attributeIndex() >= 0; }  // count is its type, children its name

  std::uint8_t bytes[16];
};

class BinaryJsonLoader {
 public:
  BinaryJsonLoader() = default;
  BinaryJsonLoader(const BinaryJsonLoader&) = delete;
  BinaryJsonLoader& operator=(const BinaryJsonLoader&) = delete;

  // False for a damaged document. A stored body is used where it lies, so the bytes must outlive the loader. A loader
  // that has a document keeps it and answers true.
  bool readBinaryBuffer(std::span<const std::uint8_t> document);
  const BinaryJsonNode* getRootNode() const { return root; }  // null without a document

 private:
  friend class BinaryJsonNode;

  // ---- Places in the body. They are wider than any sum of offsets. ----
  using Place = std::uint64_t;
  Place objectDescriptor(const BinaryJsonNode& node) const;
  Place attributeDescriptor(const BinaryJsonNode& node) const;
  std::uint32_t word(Place place) const;
  const char* text(std::uint32_t offset) const;
  const BinaryJsonNode* nodes(std::uint32_t offset) const;
  int storedType(const BinaryJsonNode& node) const;

  // ---- The check ----
  bool holds(Place place, std::size_t length) const { return place + length <= body.size(); }
  bool holdsText(std::uint32_t offset) const { return Place(stringPool) + offset < textsEnd; }
  bool isSound(const BinaryJsonNode& node) const;
  bool areSound(std::uint32_t offset, int count, int level, std::size_t& room) const;

  std::span<const std::uint8_t> body;
  engine::Data inflated;
  std::uint32_t attributePool = 0;
  std::uint32_t nodePool = 0;
  std::uint32_t stringPool = 0;
  std::size_t textsEnd = 0;  // behind the last 0 byte of the body: a text that starts before it has an end
  const BinaryJsonNode* root = nullptr;
};

}  // namespace studio
