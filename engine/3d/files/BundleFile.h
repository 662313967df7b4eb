// A loaded ".c3b" or ".c3t" file, as Bundle3D reads it. The two formats hold the same sections, in layouts that depend
// on the file's version. A reader goes on with zeros after a fault, adds nothing more, and keeps the first reason.
#pragma once
#include <memory>

#include "engine/3d/files/SkinBindingData.h"

namespace engine {

class Data;

struct BundleLayout {
  enum class Meshes { ONE, LIST };             // ONE has one part, without an id
  enum class Materials { NAME, NAMES, LIST };  // the first two are names of texture files and nothing else
  enum class Nodes { FROM_SKIN, TREE };
  enum class Animations { ONE, COUNTED, SECTIONS };  // binary files only: SECTIONS has one for each
  enum class Keys { FULL, FLAGGED };                 // binary files only

  Meshes meshes = Meshes::LIST;
  Materials materials = Materials::LIST;
  Nodes nodes = Nodes::TREE;
  Animations animations = Animations::SECTIONS;
  Keys keys = Keys::FLAGGED;

  static BundleLayout of(bool binary, std::string_view version);
};

class BundleFile {
 public:
  // `folder` goes before the names of textures. Whether it worked is told by `fault`.
  static std::unique_ptr<BundleFile> openBinary(Data bytes, const std::string& folder);
  static std::unique_ptr<BundleFile> openText(const Data& bytes, const std::string& folder);
  virtual ~BundleFile() = default;

  // ---- Sections: each adds to what it is given ----
  virtual void readMeshes(MeshGeometryList& meshes) = 0;
  virtual void readMaterials(ModelMaterialList& materials) = 0;
  void readNodes(NodeDataList& nodes);
  virtual bool readSkin(SkinBindingData& skin) = 0;  // false when there is none, which is no fault
  virtual void readAnimation(const std::string& id, BoneAnimationData& animation) = 0;

  std::string fault;  // empty while all is well
  void fail(const std::string& reason) {
    if (fault.empty()) fault = reason;
  }

 protected:
  explicit BundleFile(const std::string& folder) : folder(folder) {}
  virtual void readNodeTrees(NodeDataList& nodes) = 0;
  bool mayDescendTo(int level);                 // roots are at 1
  static bool isLeftOut(const NodeData& node);  // with all below it

  const std::string folder;
  BundleLayout layout;
};

}  // namespace engine
