/*
 * Takes in a document, checks it by its encoding and sets `top` only on success, so that `ok`
 * needs no state of its own.
 */
#include "engine/editor/studio/formats/JsonFile.h"

#include <utility>

#include "engine/foundation/base/tellMistake.h"
#include "engine/platform/files/FileUtils.h"

namespace studio {

JsonFile::JsonFile(const std::string& fileName, Encoding encoding)
    : JsonFile(fileName, engine::FileUtils::getInstance()->getDataFromFile(fileName), encoding) {}

JsonFile::JsonFile(const std::string& name, engine::Data bytes, Encoding encoding) : content(std::move(bytes)) {
  if (content.isNull()) {
    engine::tellMistake(name + ": the file is missing or empty");
  } else if (encoding == BINARY) {
    // The loader may use these bytes in place, so it is given those of the member `content`, which
    // lives as long as it does.
    if (loader.readBinaryBuffer(content.span()))
      top = JsonCursor(&loader, loader.getRootNode());
    else
      engine::tellMistake(name + ": the file is damaged, or no binary JSON");
  } else {
    parse(name, {reinterpret_cast<const char*>(content.getBytes()), content.span().size()});
  }
}

JsonFile::JsonFile(const std::string& name, std::string_view text) { parse(name, text); }

void JsonFile::parse(const std::string& name, std::string_view text) {
  if (const auto error = kit::json::parse(text, document)) return engine::tellMistake(name + ": " + *error);
  // `top` points into this object's own document, so it must be set again if `document` is ever
  // parsed anew.
  top = JsonCursor(document);
}

}  // namespace studio
