// Owns a document of JSON text or of binary JSON, checked as a whole. One that is missing or broken is a log line with
// its name, and its root is an empty cursor.
//   const JsonFile file("menu.csb", JsonFile::BINARY);
//   if (!file.ok()) return nullptr;
#pragma once
#include <string>

#include "engine/editor/studio/formats/JsonCursor.h"
#include "engine/foundation/base/Data.h"

namespace studio {

class JsonFile {
 public:
  enum Encoding { TEXT, BINARY };

  JsonFile(const std::string& fileName, Encoding encoding);                    // on the main thread
  JsonFile(const std::string& name, engine::Data content, Encoding encoding);  // on any; the name is for the log
  JsonFile(const std::string& name, std::string_view text);

  bool ok() const { return top.exists(); }
  JsonCursor root() const { return top; }

 private:
  void parse(const std::string& name, std::string_view text);

  engine::Data content;
  kit::json::Document document;
  BinaryJsonLoader loader;
  JsonCursor top;
};

}  // namespace studio
