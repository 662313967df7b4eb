// The bones of one Sprite3D. Its sprite brings them up to date whenever it draws; skins and attach nodes read them.
// A model without bones has an empty one.
#pragma once
#include <cstddef>

#include "engine/3d/Bone3D.h"

namespace engine {

struct NodeData;

class Skeleton3D : public Ref {
 public:
  static Skeleton3D* create(const std::vector<NodeData>& roots);

  // ---- Bones: children stand before their parent. Null, or the index -1, for one that is not there ----
  std::ptrdiff_t getBoneCount() const { return std::ssize(bones); }
  Bone3D* getBoneByIndex(unsigned index) const { return index < bones.size() ? bones[index].get() : nullptr; }
  Bone3D* getBoneByName(const std::string& name) const;
  int getBoneIndex(const Bone3D* bone) const;
  std::ptrdiff_t getRootCount() const { return std::ssize(roots); }
  Bone3D* getRootBone(int index) const;

  void updateBoneMatrix();  // takes up what the animations have posted

 private:
  Bone3D* addTree(const NodeData& record);

  std::vector<RefPtr<Bone3D>> bones;
  std::vector<Bone3D*> roots;  // among them
};

}  // namespace engine
