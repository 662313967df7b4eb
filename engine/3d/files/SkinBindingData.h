// The bones of a model as the oldest bundles store them: by name, with links from parents to children. Both bundle
// readers fill it with placeBone and link; toNodes makes of it what newer files have as nodes.
#pragma once
#include "engine/3d/files/records.h"

namespace engine {

struct SkinBindingData {
  // The index of a bone is its place in these two lists, one after the other.
  std::vector<std::string> skinBoneNames;  // those that move vertices
  std::vector<std::string> nodeBoneNames;  // the others
  std::vector<Mat4> inverseBindPoses;      // of the skin bones
  std::vector<Mat4> skinBoneTransforms, nodeBoneTransforms;
  std::map<int, std::vector<int>> boneChildren;
  int rootBoneIndex = -1;

  void reset() { *this = {}; }

  // ---- Names: one that is there is not added again; an unknown one has the index -1 ----
  void addSkinBoneName(const std::string& name);
  void addNodeBoneName(const std::string& name);
  int getSkinBoneIndex(const std::string& name) const;
  int getBoneIndex(const std::string& name) const;

  // ---- The tree. Expects all skin bones to be named; any other name becomes a node bone ----
  int placeBone(const std::string& name, const Mat4& transform);  // answers its index
  void link(const std::string& parent, int child);
  // Adds the skeleton, and one node that draws the skinned part. False when the links do not form trees.
  bool toNodes(NodeDataList& nodes) const;

 private:
  int indexFor(const std::string& name);
  NodeData nodeOf(int bone) const;
};

}  // namespace engine
