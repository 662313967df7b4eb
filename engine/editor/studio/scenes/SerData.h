// The record of one component in a scene file: what the pointer that Component::serialize gets stands for. JSON names
// its members, and binary JSON is read by their positions.
#pragma once
#include <string_view>

#include "engine/editor/studio/formats/JsonCursor.h"

namespace studio {

struct SerData {
  JsonCursor record;  // the component's object

  JsonCursor member(std::string_view key, int position) const {
    return record.isBinary() ? record.at(position) : record[key];
  }
  const char* className() const { return member("classname", 1).asText(nullptr); }  // null when it is missing
  const char* name() const { return member("name", 2).asText(className()); }

  struct FileData {
    const char* path;  // these two are null when they are missing
    const char* plistFile;
    int resourceType;  // 0 a file, 1 a sprite frame, -1 missing
  };
  FileData fileData(int position) const {
    const SerData file{member("fileData", position)};
    return {file.member("path", 0).asText(nullptr), file.member("plistFile", 1).asText(nullptr),
            file.member("resourceType", 2).asInt(-1)};
  }
};

}  // namespace studio
