// Binds a Mesh to bones of a skeleton: in each frame it tells the skinning programs how far every one of them has moved
// from the pose in which the vertices were modelled.
#pragma once
#include "engine/3d/Skeleton3D.h"

namespace engine {

class MeshSkin : public Ref {
 public:
  // Null when the skeleton lacks one of the bones.
  static MeshSkin* create(Skeleton3D* skeleton, const std::vector<std::string>& boneNames,
                          const std::vector<Mat4>& inverseBindPoses);

  const Vec4* getMatrixPalette();  // the upper three rows of each bone's matrix, as they are now
  std::ptrdiff_t getMatrixPaletteSize() const { return std::ssize(joints) * 3; }
  const Mat4& getInverseBindPose(const Bone3D* bone) const;  // the identity for a bone that is none of its own
  Bone3D* findRootBone() const;  // the highest of its own above the first; null without bones
  void clearBones();

 private:
  struct Joint {
    RefPtr<Bone3D> bone;
    Mat4 inverseBindPose;
  };
  const Joint* find(const Bone3D* bone) const;

  RefPtr<Skeleton3D> skeleton;  // its bones need those above them
  std::vector<Joint> joints;
  std::vector<Vec4> palette;
};

}  // namespace engine
