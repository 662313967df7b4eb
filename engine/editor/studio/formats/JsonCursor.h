// A place in a document of JSON text or of binary JSON, so that one reader serves both. No call fails: what is not
// there is an empty cursor, whose values are the caller's defaults. Any thread may use one; it is valid as long as
// its document (JsonFile.h).
//   for (JsonCursor bone : file.root()["bones"]) add(bone["name"].asText(), bone["scale"].asFloat(1));
//   for (JsonCursor member : options) if (member.name() == "tag") …
#pragma once
#include <string_view>

#include "engine/editor/studio/formats/BinaryJsonLoader.h"
#include "kit/json.h"

namespace studio {

// How the editor's files hold whole numbers in texts: the digits at the start, 0 when there are none.
int leadingInt(const char* text);

class JsonCursor {
 public:
  JsonCursor() = default;
  JsonCursor(const kit::json::Value& value) : value(&value) {}
  JsonCursor(const BinaryJsonLoader* loader, const BinaryJsonNode* node) : loader(loader), node(node) {}

  // ---- What it is ----
  bool isBinary() const { return loader; }                              // also for what is missing in a binary document
  bool exists() const { return value || node; }                         // also for a member that is null
  bool isNull() const { return type() == BinaryJsonNode::NULL_VALUE; }  // or missing
  bool isObject() const { return type() == BinaryJsonNode::OBJECT; }
  bool isArray() const { return type() == BinaryJsonNode::ARRAY; }
  BinaryJsonNode::Type type() const;
  std::string_view name() const;         // its key in the object that holds it
  const kit::json::Value& json() const;  // a null value in a binary document

  // ---- Its value ----
  // In JSON text, null and other kinds give the default, except that asInt takes true and false, and asBool is false
  // for all but true and null. In binary JSON every value is a text and only a missing one gives the default: numbers
  // are read from its start, and true is the number 1.
  int asInt(int otherwise = 0) const;
  float asFloat(float otherwise = 0) const;
  bool asBool(bool otherwise = false) const;
  const char* asText(const char* otherwise = "") const;

  // ---- The members of an object or the elements of an array, in the order of the file ----
  int size() const;
  JsonCursor at(int position) const;
  JsonCursor operator[](std::string_view key) const;  // of several the first
  // By its key in JSON text, and by its position in binary JSON, whatever its name there.
  JsonCursor member(std::string_view key, int position) const { return isBinary() ? at(position) : (*this)[key]; }

  class Iterator;
  Iterator begin() const;
  Iterator end() const;

 private:
  explicit JsonCursor(const kit::json::Member& member) : value(&member.value), key(&member.name) {}

  const kit::json::Value* value = nullptr;
  const kit::json::Value* key = nullptr;
  const BinaryJsonLoader* loader = nullptr;
  const BinaryJsonNode* node = nullptr;
};

class JsonCursor::Iterator {
 public:
  Iterator(const JsonCursor& parent, int position) : parent(parent), position(position) {}
  JsonCursor operator*() const { return parent.at(position); }
  void operator++() { ++position; }
  bool operator==(const Iterator& other) const { return position == other.position; }

 private:
  JsonCursor parent;
  int position;
};

inline JsonCursor::Iterator JsonCursor::begin() const { return Iterator(*this, 0); }
inline JsonCursor::Iterator JsonCursor::end() const { return Iterator(*this, size()); }

}  // namespace studio
