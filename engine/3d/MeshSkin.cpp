#include "engine/3d/MeshSkin.h"

#include <algorithm>

#include "engine/foundation/base/make.h"

namespace engine {

MeshSkin* MeshSkin::create(Skeleton3D* skeleton, const std::vector<std::string>& boneNames,
                           const std::vector<Mat4>& inverseBindPoses) {
  auto* skin = autoreleased(new MeshSkin);
  skin->skeleton = skeleton;
  for (std::size_t i = 0; i < boneNames.size(); ++i) {
    Bone3D* bone = skeleton ? skeleton->getBoneByName(boneNames[i]) : nullptr;
    if (!bone) return nullptr;
    skin->joints.push_back({bone, i < inverseBindPoses.size() ? inverseBindPoses[i] : Mat4::IDENTITY});
  }
  return skin;
}

const Vec4* MeshSkin::getMatrixPalette() {
  palette.resize(joints.size() * 3);
  Vec4* next = palette.data();
  for (const Joint& joint : joints) {
    const Mat4 matrix = joint.bone->getWorldMatrix() * joint.inverseBindPose;
    const float* m = matrix.m;
    for (int row = 0; row < 3; ++row) *next++ = {m[row], m[4 + row], m[8 + row], m[12 + row]};
  }
  return palette.data();
}

const MeshSkin::Joint* MeshSkin::find(const Bone3D* bone) const {
  const auto found = std::ranges::find_if(joints, [bone](const Joint& joint) { return joint.bone == bone; });
  return found == joints.end() ? nullptr : &*found;
}

const Mat4& MeshSkin::getInverseBindPose(const Bone3D* bone) const {
  const Joint* joint = find(bone);
  return joint ? joint->inverseBindPose : Mat4::IDENTITY;
}

Bone3D* MeshSkin::findRootBone() const {
  if (joints.empty()) return nullptr;
  Bone3D* root = joints.front().bone;
  while (find(root->getParent())) root = root->getParent();
  return root;
}

void MeshSkin::clearBones() {
  joints.clear();
  palette = std::vector<Vec4>();
}

}  // namespace engine
