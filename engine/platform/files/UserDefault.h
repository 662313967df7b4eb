// Settings and progress that outlive the program: small values by name. They lie in the device's store. A value in the
// file UserDefault.xml is moved there when it is first read, and deleted when a new one is written.
#pragma once
#include <cstdint>
#include <optional>
#include <string>

#include "engine/foundation/base/Singleton.h"
#include "kit/plist.h"

namespace tinyxml2 {
class XMLDocument;
class XMLElement;
}  // namespace tinyxml2

namespace engine {

class UserDefault : public Singleton<UserDefault> {
 public:
  ~UserDefault();

  // ---- Reading: a value of another kind is converted, an absent one is the default ----
  bool getBoolForKey(const char* key) { return getBoolForKey(key, false); }
  bool getBoolForKey(const char* key, bool defaultValue);
  int getIntegerForKey(const char* key) { return getIntegerForKey(key, 0); }
  int getIntegerForKey(const char* key, int defaultValue);
  float getFloatForKey(const char* key) { return getFloatForKey(key, 0); }
  float getFloatForKey(const char* key, float defaultValue);
  double getDoubleForKey(const char* key) { return getDoubleForKey(key, 0); }
  double getDoubleForKey(const char* key, double defaultValue);
  std::string getStringForKey(const char* key) { return getStringForKey(key, ""); }
  std::string getStringForKey(const char* key, const std::string& defaultValue);

  // ---- Writing; flush() brings it to the disk ----
  void setBoolForKey(const char* key, bool value) { set(key, {value}); }
  void setIntegerForKey(const char* key, int value) { set(key, {std::int64_t(value)}); }
  void setFloatForKey(const char* key, float value) { set(key, {double(value)}); }
  void setDoubleForKey(const char* key, double value) { set(key, {value}); }
  void setStringForKey(const char* key, const std::string& value) { set(key, {value}); }
  void flush();

  // ---- UserDefault.xml ----
  static std::string getXMLFilePath();
  static bool isXMLFileExist();

 private:
  using Convert = kit::Plist (*)(const char* text);
  std::optional<kit::Plist> get(const char* key, Convert convert);
  void set(const char* key, const kit::Plist& value);
};

}  // namespace engine
