/*
 * Fills the component from a scene record and answers lookups by key. serialize() checks the
 * record, takes its name and passes its path to parse(), which reads the JSON file. Each getter
 * looks among the set values first, then in the file, and falls back to the caller's default last.
 */
#include "engine/editor/studio/scenes/ComAttribute.h"

#include "engine/editor/studio/scenes/SerData.h"
#include "engine/foundation/base/ObjectFactory.h"
#include "engine/foundation/base/make.h"

namespace studio {

namespace {

const engine::ObjectFactory::TInfo type("ComAttribute", ComAttribute::createInstance);

}  // namespace

ComAttribute* ComAttribute::create() { return engine::make<ComAttribute>(); }

// The name is set before parsing, so it stays changed even when the file can't be read and the
// result is false.
bool ComAttribute::serialize(void* serData) {
  if (!serData) return false;
  const SerData& data = *static_cast<const SerData*>(serData);
  const SerData::FileData source = data.fileData(3);
  if (!data.className() || !source.path || source.resourceType != 0) return false;
  setName(data.name());
  return parse(source.path);
}

bool ComAttribute::parse(const std::string& fileName) { return file.emplace(fileName, JsonFile::TEXT).ok(); }

// ---- Reading ----

int ComAttribute::getInt(const std::string& key, int otherwise) const {
  // After setInt("a", 5), a 9 under "a" in the file is not looked at.
  if (values.contains(key)) return values.at(key).asInt();
  return inFile(key).exists() ? inFile(key).asInt() : otherwise;
}

float ComAttribute::getFloat(const std::string& key, float otherwise) const {
  if (values.contains(key)) return values.at(key).asFloat();
  return inFile(key).exists() ? inFile(key).asFloat() : otherwise;
}

bool ComAttribute::getBool(const std::string& key, bool otherwise) const {
  if (values.contains(key)) return values.at(key).asBool();
  return inFile(key).exists() ? inFile(key).asBool() : otherwise;
}

std::string ComAttribute::getString(const std::string& key, const std::string& otherwise) const {
  if (values.contains(key)) return values.at(key).asString();
  // Needs no exists(), since asText() takes the default itself.
  return inFile(key).asText(otherwise.c_str());
}

}  // namespace studio
