/*
 * Numbers the bones of a skin and turns their parent links into a tree of nodes. Skin bones and
 * the other bones live in two pairs of lists but share one range of indices, skin bones first. A
 * skin bone added later would shift the indices of the others, which boneChildren already holds,
 * so the skin bones' names must all be in before bones are placed or linked.
 */
#include "engine/3d/files/SkinBindingData.h"

#include <algorithm>
#include <utility>

namespace engine {

// ---- Names ----

namespace {

int placeOf(const std::vector<std::string>& names, const std::string& name) {
  const auto found = std::ranges::find(names, name);
  return found == names.end() ? -1 : int(found - names.begin());
}

}  // namespace

void SkinBindingData::addSkinBoneName(const std::string& name) {
  if (placeOf(skinBoneNames, name) < 0) skinBoneNames.push_back(name);
}

void SkinBindingData::addNodeBoneName(const std::string& name) {
  if (placeOf(nodeBoneNames, name) < 0) nodeBoneNames.push_back(name);
}

int SkinBindingData::getSkinBoneIndex(const std::string& name) const { return placeOf(skinBoneNames, name); }

int SkinBindingData::getBoneIndex(const std::string& name) const {
  if (const int index = getSkinBoneIndex(name); index >= 0) return index;
  const int place = placeOf(nodeBoneNames, name);
  // With 3 skin bones, the second of the others has the index 3 + 1 = 4.
  return place < 0 ? -1 : int(skinBoneNames.size()) + place;
}

// ---- The tree ----

int SkinBindingData::indexFor(const std::string& name) {
  if (getSkinBoneIndex(name) < 0) addNodeBoneName(name);
  // A parent may be named before its transform is told, or without one.
  skinBoneTransforms.resize(skinBoneNames.size());
  // The transforms must keep pace with the names, since placeBone and nodeOf use one index for
  // both.
  nodeBoneTransforms.resize(nodeBoneNames.size());
  return getBoneIndex(name);
}

int SkinBindingData::placeBone(const std::string& name, const Mat4& transform) {
  const std::size_t index = std::size_t(indexFor(name)), skinBones = skinBoneNames.size();
  (index < skinBones ? skinBoneTransforms[index] : nodeBoneTransforms[index - skinBones]) = transform;
  return int(index);
}

void SkinBindingData::link(const std::string& parent, int child) { boneChildren[indexFor(parent)].push_back(child); }

bool SkinBindingData::toNodes(NodeDataList& nodes) const {
  std::vector<int> parents(skinBoneNames.size() + nodeBoneNames.size(), -1);
  // A bone listed as a child twice is refused, even under the same parent.
  for (const auto& [parent, children] : boneChildren)
    for (const int child : children)
      if (std::exchange(parents[std::size_t(child)], parent) >= 0) return false;
  // Climbs from each bone to its root. In a circle the climb meets no -1, so the level limit ends
  // it. nodeOf relies on this to come to an end.
  for (int above : parents)  // a circle is as deep as one likes
    for (int level = 2; above >= 0; above = parents[std::size_t(above)], ++level)
      if (level > NodeData::MOST_LEVELS) return false;

  // Nothing is added before both checks have passed, so a refusal leaves the nodes as they were.
  // Only bones below the root get in.
  if (rootBoneIndex >= 0) nodes.skeleton.push_back(nodeOf(rootBoneIndex));
  nodes.nodes.emplace_back().modelParts.push_back({"", "", skinBoneNames, inverseBindPoses});
  return true;
}

NodeData SkinBindingData::nodeOf(int bone) const {
  const std::size_t index = std::size_t(bone), skinBones = skinBoneNames.size();
  NodeData node;
  node.id = index < skinBones ? skinBoneNames[index] : nodeBoneNames[index - skinBones];
  node.transform = index < skinBones ? skinBoneTransforms[index] : nodeBoneTransforms[index - skinBones];
  if (const auto found = boneChildren.find(bone); found != boneChildren.end())
    for (const int child : found->second) node.children.push_back(nodeOf(child));
  return node;
}

}  // namespace engine
