#include "engine/platform/files/FileUtilsApple.h"

#include <unistd.h>

#include <optional>

#include "engine/foundation/base/tellMistake.h"
#include "kit/files.h"
#include "kit/plist.h"

namespace engine {

using kit::Plist;

// ---- Folders ----

std::string FileUtilsApple::getWritablePath() const {
  return writablePath.empty() ? kit::documentsFolder() + "/" : writablePath;
}

bool FileUtilsApple::fileExistsAtFullPath(const std::string& path) const {
  if (isAbsolutePath(path)) return access(path.c_str(), F_OK) == 0;
  return !path.empty() && !kit::bundlePath(path).empty();
}

std::string FileUtilsApple::fullPathInDirectory(const std::string& directory, const std::string& file) const {
  if (!isAbsolutePath(directory)) return kit::bundlePath(file, directory);
  std::string path = directory + file;
  return fileExistsAtFullPath(path) ? path : "";
}

// ---- Property lists ----

namespace {

Value toValue(const Plist& node);

ValueMap toMap(const Plist::Dictionary& dictionary) {
  ValueMap map;
  for (auto& [key, node] : dictionary) map.emplace(key, toValue(node));
  return map;
}

ValueVector toVector(const Plist::Array& array) {
  ValueVector list;
  for (const Plist& node : array) list.push_back(toValue(node));
  return list;
}

Value toValue(const Plist& node) {
  return std::visit(
      [](const auto& held) {
        using Held = std::decay_t<decltype(held)>;
        if constexpr (std::is_same_v<Held, Plist::Dictionary>)
          return Value(toMap(held));
        else if constexpr (std::is_same_v<Held, Plist::Array>)
          return Value(toVector(held));
        else if constexpr (std::is_same_v<Held, std::int64_t>)
          return Value(int(held));  // the low 32 bits
        else
          return Value(held);
      },
      node.value);
}

std::optional<Plist> toPlist(const Value& value);

Plist::Dictionary toDictionary(const ValueMap& map) {
  Plist::Dictionary dictionary;
  for (auto& [key, value] : map)
    if (std::optional<Plist> node = toPlist(value)) dictionary.emplace(key, std::move(*node));
  return dictionary;
}

std::optional<Plist> toPlist(const Value& value) {
  switch (value.getType()) {
    case Value::Type::INTEGER:
      return Plist{std::int64_t(value.asInt())};
    case Value::Type::FLOAT:
    case Value::Type::DOUBLE:
      return Plist{value.asDouble()};
    case Value::Type::BOOLEAN:
      return Plist{value.asBool()};
    case Value::Type::STRING:
      return Plist{value.asString()};
    case Value::Type::MAP:
      return std::make_optional<Plist>(toDictionary(value.asValueMap()));  // in place: GCC 14 warns when one is moved
    case Value::Type::VECTOR: {
      Plist::Array array;
      for (const Value& element : value.asValueVector())
        if (std::optional<Plist> node = toPlist(element)) array.push_back(std::move(*node));
      return Plist{std::move(array)};
    }
    case Value::Type::NONE:
    case Value::Type::BYTE:
    case Value::Type::INT_KEY_MAP:
      break;
  }
  return std::nullopt;
}

}  // namespace

// A file that is there but can't be read must not pass for one that is missing: the game would write a new one over it.
static void tellUnlessMissing(FileUtils* files, const std::string& name) {
  if (files->isFileExist(name)) tellMistake("FileUtils: \"" + name + "\" is damaged, or no property list of this kind");
}

ValueMap FileUtilsApple::getValueMapFromFile(const std::string& name) {
  const auto root = kit::readPlist(getDataFromFile(name).span());
  if (root && root->dictionary()) return toMap(*root->dictionary());
  tellUnlessMissing(this, name);
  return {};
}

ValueMap FileUtilsApple::getValueMapFromData(const char* bytes, int length) {
  if (!bytes || length <= 0) return {};
  const auto root = kit::readPlist({reinterpret_cast<const std::uint8_t*>(bytes), std::size_t(length)});
  return root && root->dictionary() ? toMap(*root->dictionary()) : ValueMap();
}

ValueVector FileUtilsApple::getValueVectorFromFile(const std::string& name) {
  const auto root = kit::readPlist(getDataFromFile(name).span());
  if (root && root->array()) return toVector(*root->array());
  tellUnlessMissing(this, name);
  return {};
}

bool FileUtilsApple::writeToFile(const ValueMap& map, const std::string& fullPath) {
  return isAbsolutePath(fullPath) && kit::writePlistFile(Plist{toDictionary(map)}, fullPath);
}

}  // namespace engine
