#include "engine/3d/Skeleton3D.h"

#include <algorithm>

#include "engine/3d/files/records.h"
#include "engine/foundation/base/make.h"

namespace engine {

Skeleton3D* Skeleton3D::create(const std::vector<NodeData>& roots) {
  auto* skeleton = autoreleased(new Skeleton3D);
  for (const NodeData& root : roots) skeleton->roots.push_back(skeleton->addTree(root));
  return skeleton;
}

Bone3D* Skeleton3D::addTree(const NodeData& record) {
  Bone3D* bone = Bone3D::create(record.id, record.transform);
  for (const NodeData& child : record.children) bone->addBoneChild(addTree(child));
  return bones.emplace_back(bone);
}

// ---- Bones ----

Bone3D* Skeleton3D::getBoneByName(const std::string& name) const {
  const auto found = std::ranges::find(bones, name, &Bone3D::getName);
  return found == bones.end() ? nullptr : found->get();
}

int Skeleton3D::getBoneIndex(const Bone3D* bone) const {
  const auto found = std::find(bones.begin(), bones.end(), bone);
  return found == bones.end() ? -1 : int(found - bones.begin());
}

Bone3D* Skeleton3D::getRootBone(int index) const {
  return index >= 0 && index < getRootCount() ? roots[std::size_t(index)] : nullptr;
}

void Skeleton3D::updateBoneMatrix() {
  for (Bone3D* root : roots) {
    root->markWorldDirty(true);
    root->updateWorldMatrices();
  }
}

}  // namespace engine
