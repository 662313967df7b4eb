// Reads model files into records: load a ".c3b" or ".c3t" file, then ask for its sections. It keeps the last file, so
// that a model and its animations are parsed once. Games use Sprite3D::create and Animation3D::create instead.
// It logs nothing and checks only what reading needs: see getError and checkModel.
#pragma once
#include <functional>
#include <memory>
#include <string>

#include "engine/3d/files/SkinBindingData.h"
#include "engine/foundation/base/Singleton.h"

namespace engine {

class BundleFile;

class Bundle3D : public Singleton<Bundle3D> {
 public:
  Bundle3D();
  ~Bundle3D();

  bool load(const std::string& fullPath);  // does nothing for the file that is loaded
  void clear();
  const std::string& getError() const { return error; }  // why the last call answered false

  // ---- Sections of the loaded file. After a failure the next load reads it anew ----
  bool loadMeshes(MeshGeometryList& meshes);
  bool loadMaterials(ModelMaterialList& materials);
  bool loadNodes(NodeDataList& nodes);                                      // adds to them; the others replace
  bool loadSkin(const std::string& id, SkinBindingData& skin);              // there is one, whatever the id
  bool loadAnimation(const std::string& id, BoneAnimationData& animation);  // an empty id: the first

  // ---- An ".obj" file: one mesh, and for each of its groups a part, a material and a node ----
  static bool loadObj(MeshGeometryList& meshes, ModelMaterialList& materials, NodeDataList& nodes,
                      const std::string& fullPath, const char* materialFolder = nullptr, std::string* error = nullptr);

 private:
  bool read(const std::function<void(BundleFile&)>& section);

  std::unique_ptr<BundleFile> file;  // null while none is loaded
  std::string path;                  // empty when the file is to be read again
  std::string error;
};

}  // namespace engine
