// Named values that a game object carries: those at the top of a JSON file, and those that the game sets, which hide
// them. A value that was set converts to the kind asked for; one of the file does not.
#pragma once
#include <optional>
#include <string>

#include "engine/editor/studio/formats/JsonFile.h"
#include "engine/foundation/base/Value.h"
#include "engine/scene/core/Component.h"

namespace studio {

class ComAttribute : public engine::Component {
 public:
  static ComAttribute* create();
  static engine::Ref* createInstance() { return create(); }
  ComAttribute() { name = "CCComAttribute"; }
  bool serialize(void* serData) override;
  bool parse(const std::string& fileName);  // takes the place of the file before, also when it fails

  // ---- Setting ----
  void setInt(const std::string& key, int value) { values[key] = engine::Value(value); }
  void setFloat(const std::string& key, float value) { values[key] = engine::Value(value); }
  void setBool(const std::string& key, bool value) { values[key] = engine::Value(value); }
  void setString(const std::string& key, const std::string& value) { values[key] = engine::Value(value); }

  // ---- Reading. A member of the file that is null or of another kind is 0 or false, and as a text the default ----
  int getInt(const std::string& key, int otherwise = 0) const;
  float getFloat(const std::string& key, float otherwise = 0) const;
  bool getBool(const std::string& key, bool otherwise = false) const;
  std::string getString(const std::string& key, const std::string& otherwise = "") const;

 private:
  JsonCursor inFile(const std::string& key) const { return file ? file->root()[key] : JsonCursor(); }

  engine::ValueMap values;
  std::optional<JsonFile> file;
};

}  // namespace studio
