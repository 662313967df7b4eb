// The record of one component in a scene file: what the pointer that Component::serialize gets stands for. JSON names
// its members, and binary JSON is read by their positions.
#pragma once
#include "engine/editor/studio/formats/JsonCursor.h"

namespace studio {

struct SerData {
  JsonCursor record;  // the component's object

  const char* className() const { return record.member("classname", 1).asText(nullptr); }  // null when it is missing
  const char* name() const { return record.member("name", 2).asText(className()); }

  struct FileData {
    const char* path;  // these two are null when they are missing
    const char* plistFile;
    int resourceType;  // 0 a file, 1 a sprite frame, -1 missing
  };
  FileData fileData(int position) const {
    const JsonCursor file = record.member("fileData", position);
    return {file.member("path", 0).asText(nullptr), file.member("plistFile", 1).asText(nullptr),
            file.member("resourceType", 2).asInt(-1)};
  }
};

}  // namespace studio
