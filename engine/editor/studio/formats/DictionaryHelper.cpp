/*
 * Finds a value in parsed JSON and converts it, with a default for what is not there. Members are
 * found by a `JsonCursor`, elements of arrays by `getSubDictionary`, which yields a null value on
 * a miss so that the next step needs no test. The conversions are those of `JsonCursor`, so a
 * change there changes these getters too.
 */
#include "engine/editor/studio/formats/DictionaryHelper.h"

#include "engine/editor/studio/formats/JsonCursor.h"

namespace studio {

using Json = DictionaryHelper::Json;

// ---- Values inside ----

const Json& DictionaryHelper::getSubDictionary(const Json& root, const char* key) {
  return kit::json::member(root, key);
}

const Json& DictionaryHelper::getSubDictionary(const Json& root, const char* key, int idx) {
  return getSubDictionary(getSubDictionary(root, key), idx);
}

const Json& DictionaryHelper::getSubDictionary(const Json& root, int idx) {
  // The reference outlives the temporary cursor, because `json` returns one static null value when
  // the cursor is empty. The index must be tested before the access.
  return checkObjectExist(root, idx) ? kit::json::items(root)[idx] : JsonCursor().json();
}

const Json& DictionaryHelper::getDictionaryFromArray(const Json& root, const char* key, int idx) {
  return getSubDictionary(root, key, idx);
}

// ---- Members ----

int DictionaryHelper::getIntValue(const Json& root, const char* key, int otherwise) {
  return JsonCursor(root)[key].asInt(otherwise);
}

float DictionaryHelper::getFloatValue(const Json& root, const char* key, float otherwise) {
  return JsonCursor(root)[key].asFloat(otherwise);
}

bool DictionaryHelper::getBooleanValue(const Json& root, const char* key, bool otherwise) {
  return JsonCursor(root)[key].asBool(otherwise);
}

const char* DictionaryHelper::getStringValue(const Json& root, const char* key, const char* otherwise) {
  // The pointer is into the document or is the caller's own default, so it must not be freed and
  // lasts no longer than they do.
  return JsonCursor(root)[key].asText(otherwise);
}

// ---- Arrays that are members ----

int DictionaryHelper::getArrayCount(const Json& root, const char* key, int otherwise) {
  const JsonCursor array = JsonCursor(root)[key];
  // `size` counts the members of objects too, hence the test for an array. An empty array gives 0,
  // not the default.
  return array.isArray() ? array.size() : otherwise;
}

float DictionaryHelper::getFloatValueFromArray(const Json& root, const char* key, int idx, float otherwise) {
  return JsonCursor(getSubDictionary(root, key, idx)).asFloat(otherwise);
}

const char* DictionaryHelper::getStringValueFromArray(const Json& root, const char* key, int idx,
                                                      const char* otherwise) {
  return JsonCursor(getSubDictionary(root, key, idx)).asText(otherwise);
}

// ---- Presence ----

bool DictionaryHelper::checkObjectExist(const Json& root) { return !root.IsNull(); }

bool DictionaryHelper::checkObjectExist(const Json& root, const char* key) { return JsonCursor(root)[key].exists(); }

bool DictionaryHelper::checkObjectExist(const Json& root, int idx) {
  // Only the range counts: of three elements 0 to 2 exist, even one that is null.
  return idx >= 0 && std::size_t(idx) < kit::json::items(root).size();
}

}  // namespace studio
