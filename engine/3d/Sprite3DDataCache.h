// The models that were read, by their path as the game gave it: further sprites of a model share its buffers and read
// no file. They stay until the director ends.
#pragma once
#include <string>
#include <unordered_map>

#include "engine/3d/MeshVertexData.h"
#include "engine/foundation/base/Singleton.h"

namespace engine {

class Sprite3DDataCache : public Singleton<Sprite3DDataCache> {
 public:
  struct Entry {
    std::vector<RefPtr<MeshVertexData>> vertexDatas;
    NodeDataList nodes;
    ModelMaterialList materials;

    MeshIndexData* findPart(const std::string& id) const;  // in the first mesh that has it, or null
  };

  const Entry* load(const std::string& path);            // null, and a line in the log, for a missing or broken file
  const Entry* getEntry(const std::string& path) const;  // null for one that was not loaded
  bool addEntry(const std::string& path, Entry entry);   // false when the path has one

 private:
  std::unordered_map<std::string, Entry> entries;
};

}  // namespace engine
