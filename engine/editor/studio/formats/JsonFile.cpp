#include "engine/editor/studio/formats/JsonFile.h"

#include <utility>

#include "engine/foundation/base/log.h"
#include "engine/platform/files/FileUtils.h"

namespace studio {

JsonFile::JsonFile(const std::string& fileName, Encoding encoding)
    : JsonFile(fileName, engine::FileUtils::getInstance()->getDataFromFile(fileName), encoding) {}

JsonFile::JsonFile(const std::string& name, engine::Data bytes, Encoding encoding) : content(std::move(bytes)) {
  if (content.isNull()) {
    engine::log("%s: the file is missing or empty", name.c_str());
  } else if (encoding == BINARY) {
    if (loader.readBinaryBuffer(content.span()))
      top = JsonCursor(&loader, loader.getRootNode());
    else
      engine::log("%s: the file is damaged, or no binary JSON", name.c_str());
  } else {
    parse(name, {reinterpret_cast<const char*>(content.getBytes()), content.span().size()});
  }
}

JsonFile::JsonFile(const std::string& name, std::string_view text) { parse(name, text); }

void JsonFile::parse(const std::string& name, std::string_view text) {
  if (const auto error = kit::json::parse(text, document)) return engine::log("%s: %s", name.c_str(), error->c_str());
  top = JsonCursor(document);
}

}  // namespace studio
