/*
 * Chooses how a model file's sections are laid out from its format and version, and builds nodes
 * for the layouts that store none. Those go through the skin: its bones become the skeleton and
 * its bind poses go to a single node. The remaining helpers give the readers of node trees a
 * common depth limit and a common rule for dropping nodes.
 */
#include "engine/3d/files/BundleFile.h"

#include <algorithm>

namespace engine {

BundleLayout BundleLayout::of(bool binary, std::string_view version) {
  static constexpr struct {
    bool binary;
    const char* version;
    BundleLayout layout;
  } older[] = {
      {true, "0.1", {Meshes::ONE, Materials::NAME, Nodes::FROM_SKIN, Animations::ONE, Keys::FULL}},
      {true, "0.2", {Meshes::ONE, Materials::NAMES, Nodes::FROM_SKIN, Animations::ONE, Keys::FULL}},
      {true, "0.3", {Meshes::LIST, Materials::LIST, Nodes::TREE, Animations::COUNTED, Keys::FULL}},
      {true, "0.4", {Meshes::LIST, Materials::LIST, Nodes::TREE, Animations::COUNTED, Keys::FLAGGED}},
      {true, "1.2", {Meshes::LIST, Materials::LIST, Nodes::FROM_SKIN, Animations::SECTIONS, Keys::FLAGGED}},
      {false, "0.1", {Meshes::LIST, Materials::LIST, Nodes::FROM_SKIN}},
      {false, "0.2", {Meshes::ONE, Materials::NAMES, Nodes::FROM_SKIN}},
      {false, "1.2", {Meshes::ONE, Materials::NAME, Nodes::FROM_SKIN}},
  };
  for (const auto& row : older)
    if (row.binary == binary && row.version == version) return row.layout;
  // A version that is in no row, such as a binary "0.5", gets the defaults of the members.
  return {};
}

void BundleFile::readNodes(NodeDataList& nodes) {
  if (layout.nodes == BundleLayout::Nodes::TREE) return readNodeTrees(nodes);
  SkinBindingData skin;  // without one, the node draws a part without bones
  readSkin(skin);
  // A skin that was read only in part must not be turned into nodes.
  if (fault.empty() && !skin.toNodes(nodes)) fail("the bones do not form a tree");
}

bool BundleFile::mayDescendTo(int level) {
  // The deepest level itself still passes. An earlier fault also answers false, which stops the
  // descent.
  if (level > NodeData::MOST_LEVELS) fail("the nodes are nested too deeply");
  return fault.empty();
}

bool BundleFile::isLeftOut(const NodeData& node) {
  // One part that lacks either id is enough; a node without parts stays.
  return std::ranges::any_of(node.modelParts,
                             [](const ModelData& part) { return part.meshPartId.empty() || part.materialId.empty(); });
}

}  // namespace engine
