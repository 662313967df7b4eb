// Getters over parsed JSON with a default of the caller's. A missing member, a null and a value of another kind all
// give the default, so look-ups can be chained without a test. They keep no state: any thread calls them, and without
// the instance. Code that also reads binary JSON takes JsonCursor.h.
#pragma once
#include "engine/foundation/base/Singleton.h"
#include "kit/json.h"

namespace studio {

class DictionaryHelper : public engine::Singleton<DictionaryHelper> {
 public:
  using Json = kit::json::Value;

  // ---- Values inside: a null value when there is none ----
  static const Json& getSubDictionary(const Json& root, const char* key);
  static const Json& getSubDictionary(const Json& root, const char* key, int idx);
  static const Json& getSubDictionary(const Json& root, int idx);
  static const Json& getDictionaryFromArray(const Json& root, const char* key, int idx);

  // ---- Members ----
  static int getIntValue(const Json& root, const char* key, int otherwise = 0);  // cuts fractions; true is 1
  static float getFloatValue(const Json& root, const char* key, float otherwise = 0);
  static bool getBooleanValue(const Json& root, const char* key, bool otherwise = false);  // 1 and "true" are false
  static const char* getStringValue(const Json& root, const char* key, const char* otherwise = nullptr);

  // ---- Arrays that are members ----
  static int getArrayCount(const Json& root, const char* key, int otherwise = 0);
  static float getFloatValueFromArray(const Json& root, const char* key, int idx, float otherwise = 0);
  static const char* getStringValueFromArray(const Json& root, const char* key, int idx,
                                             const char* otherwise = nullptr);

  // ---- Presence ----
  static bool checkObjectExist(const Json& root);
  static bool checkObjectExist(const Json& root, const char* key);  // also a member that is null
  static bool checkObjectExist(const Json& root, int idx);
};

}  // namespace studio
