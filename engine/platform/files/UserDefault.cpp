#include "engine/platform/files/UserDefault.h"

#include <tinyxml2.h>

#include <cstdlib>
#include <cstring>

#include "engine/foundation/base/ScriptEngineManager.h"
#include "engine/foundation/base/log.h"
#include "engine/platform/files/FileUtils.h"
#include "kit/defaults.h"
#include "kit/files.h"

namespace engine {

using kit::Plist;

UserDefault::~UserDefault() {
  if (ScriptEngineProtocol* scripts = ScriptEngineManager::getScriptEngine()) scripts->forgetObject(this);
}

void UserDefault::flush() { kit::Defaults::standard().synchronize(); }

// ---- UserDefault.xml: one element for each key ----

std::string UserDefault::getXMLFilePath() { return kit::cachesFolder() + "/UserDefault.xml"; }
bool UserDefault::isXMLFileExist() { return FileUtils::getInstance()->isFileExist(getXMLFilePath()); }

static tinyxml2::XMLElement* findXmlEntry(tinyxml2::XMLDocument& document, const char* key) {
  if (!UserDefault::isXMLFileExist()) return nullptr;
  std::string path = UserDefault::getXMLFilePath();
  std::string text = FileUtils::getInstance()->getStringFromFile(path);
  if (text.empty()) {
    log("can not read xml file");
    return nullptr;
  }
  document.Parse(text.c_str(), text.size());
  tinyxml2::XMLElement* root = document.RootElement();
  if (!root) {
    log("read root node error");
    return nullptr;
  }
  if (!root->FirstChildElement()) FileUtils::getInstance()->removeFile(path);
  return root->FirstChildElement(key);
}

static void removeXmlEntry(tinyxml2::XMLDocument& document, tinyxml2::XMLElement* entry) {
  entry->Parent()->DeleteChild(entry);
  tinyxml2::XMLPrinter printer;
  document.Print(&printer);
  kit::writeFileAtomically(UserDefault::getXMLFilePath(), {reinterpret_cast<const std::uint8_t*>(printer.CStr()),
                                                           std::size_t(printer.CStrSize() - 1)});
}

// ---- Reading and writing ----

std::optional<Plist> UserDefault::get(const char* key, Convert convert) {
  if (!key) return std::nullopt;
  tinyxml2::XMLDocument document;
  if (tinyxml2::XMLElement* entry = findXmlEntry(document, key)) {
    if (const char* text = entry->GetText())
      set(key, convert(text));
    else
      removeXmlEntry(document, entry);
  }
  return kit::Defaults::standard().get(key);
}

void UserDefault::set(const char* key, const Plist& value) {
  if (!key) return;
  auto text = std::get_if<std::string>(&value.value);
  if (text && text->find('\0') != text->npos) {
    log("UserDefault: the text for \"%s\" has a byte 0, and is kept up to there", key);
    return set(key, {std::string(text->c_str())});
  }
  kit::Defaults::standard().set(key, value);
  tinyxml2::XMLDocument document;
  if (tinyxml2::XMLElement* entry = findXmlEntry(document, key)) {
    // On the disk first: a crash must not cost the old value and the new one.
    if (kit::Defaults::standard().synchronize()) removeXmlEntry(document, entry);
  }
}

bool UserDefault::getBoolForKey(const char* key, bool defaultValue) {
  auto value = get(key, [](const char* text) { return Plist{std::strcmp(text, "true") == 0}; });
  return value ? value->toBool() : defaultValue;
}

int UserDefault::getIntegerForKey(const char* key, int defaultValue) {
  auto value = get(key, [](const char* text) { return Plist{std::int64_t(std::atoi(text))}; });
  return value ? int(value->toInteger()) : defaultValue;
}

float UserDefault::getFloatForKey(const char* key, float defaultValue) {
  return float(getDoubleForKey(key, defaultValue));
}

double UserDefault::getDoubleForKey(const char* key, double defaultValue) {
  auto value = get(key, [](const char* text) { return Plist{std::atof(text)}; });
  return value ? value->toDouble() : defaultValue;
}

std::string UserDefault::getStringForKey(const char* key, const std::string& defaultValue) {
  auto value = get(key, [](const char* text) { return Plist{std::string(text)}; });
  return value ? value->toText() : defaultValue;
}

}  // namespace engine
