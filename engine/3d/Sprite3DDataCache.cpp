#include "engine/3d/Sprite3DDataCache.h"

#include "engine/3d/files/Bundle3D.h"
#include "engine/3d/files/checkModel.h"
#include "engine/director/Director.h"
#include "engine/foundation/base/tellMistake.h"
#include "engine/platform/files/FileUtils.h"

namespace engine {

namespace {

[[maybe_unused]] const bool registered = [] {
  Director::whenEnded(Sprite3DDataCache::destroyInstance);
  return true;
}();

// Answers what is wrong with the file.
std::string read(const std::string& fullPath, MeshGeometryList& meshes, Sprite3DDataCache::Entry& model) {
  if (extensionOf(fullPath) == ".obj") {
    std::string error;
    if (!Bundle3D::loadObj(meshes, model.materials, model.nodes, fullPath, nullptr, &error)) return error;
  } else {
    Bundle3D& bundle = *Bundle3D::getInstance();
    if (!bundle.load(fullPath) || !bundle.loadMeshes(meshes) || !bundle.loadMaterials(model.materials) ||
        !bundle.loadNodes(model.nodes))
      return bundle.getError();
  }
  return checkModel(meshes, model.nodes);
}

}  // namespace

MeshIndexData* Sprite3DDataCache::Entry::findPart(const std::string& id) const {
  for (const MeshVertexData* vertexData : vertexDatas)
    if (MeshIndexData* part = vertexData->getMeshIndexDataById(id)) return part;
  return nullptr;
}

const Sprite3DDataCache::Entry* Sprite3DDataCache::load(const std::string& path) {
  if (const Entry* known = getEntry(path)) return known;
  MeshGeometryList meshes;
  Entry model;
  if (const std::string error = read(FileUtils::getInstance()->fullPathForFilename(path), meshes, model);
      !error.empty()) {
    tellMistake("Sprite3D: cannot load " + path + ": " + error);
    Bundle3D::getInstance()->clear();  // the file may be mended meanwhile
    return nullptr;
  }
  for (const MeshGeometryData& mesh : meshes.meshes) model.vertexDatas.emplace_back(MeshVertexData::create(mesh));
  addEntry(path, std::move(model));
  return getEntry(path);
}

const Sprite3DDataCache::Entry* Sprite3DDataCache::getEntry(const std::string& path) const {
  const auto found = entries.find(path);
  return found == entries.end() ? nullptr : &found->second;
}

bool Sprite3DDataCache::addEntry(const std::string& path, Entry entry) {
  return entries.try_emplace(path, std::move(entry)).second;
}

}  // namespace engine
