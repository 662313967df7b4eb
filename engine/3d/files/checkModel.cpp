/*
 * Decides whether a model that was read can be drawn. Each mesh goes through checkMesh first, and
 * only then does bonesNeeded follow its indices into the vertices, which it does without a test of
 * its own. The bones needed are kept by part id and compared with the bone lists of the nodes that
 * draw those parts. A fault in a mesh ends the check at once; among the nodes the last one found
 * is reported.
 */
#include "engine/3d/files/checkModel.h"

#include <algorithm>
#include <set>

#include "engine/3d/files/records.h"

namespace engine {

namespace {

// A longer list of bones is refused, since its last matrices would find no place there.
constexpr std::size_t mostBones = 60;    // of one part: the length of the skinning programs' palette
constexpr int largestVertexSize = 2048;  // GL takes no longer stride

const char* checkMesh(const MeshGeometryData& mesh) {
  // The bounds of a part are taken from the first attribute, so that has to be the position.
  if (mesh.attributes.empty() || mesh.attributes.front().usage != VertexAttribUsage::POSITION)
    return "the vertices do not begin with a position";
  // Catches the 0 that addAttribute puts for a size out of range. It also makes sure that the
  // vertex size is not 0.
  for (const MeshVertexAttribute& attribute : mesh.attributes)
    if (attribute.size < 1 || attribute.size > 4) return "an attribute does not have 1 to 4 components";
  // 128 attributes of four components make 2048 bytes and pass; one more does not.
  if (mesh.getVertexSize() > largestVertexSize) return "the vertices have too many attributes";
  const std::size_t count = mesh.getVertexCount();
  // Empty parts are passed over because max needs at least one element. With 3 vertices the
  // indices 0 to 2 are good.
  for (const auto& indices : mesh.partIndices)
    if (!indices.empty() && std::ranges::max(indices) >= count) return "an index lies beyond the vertices";
  return nullptr;
}

// How long a list of bones the vertices count on.
float bonesNeeded(const MeshGeometryData& mesh, const std::vector<std::uint16_t>& indices) {
  // Offsets and sizes count floats from the start of a vertex. Without weights or without bone
  // indices a size stays 0, the inner loop does not run, and no bones are needed.
  struct {
    std::size_t offset = 0, size = 0;
  } weights, bones;
  std::size_t stride = 0;
  for (const MeshVertexAttribute& attribute : mesh.attributes) {
    const std::size_t size = std::size_t(attribute.size);
    if (attribute.usage == VertexAttribUsage::BLEND_WEIGHT) weights = {stride, size};
    if (attribute.usage == VertexAttribUsage::BLEND_INDEX) bones = {stride, size};
    stride += size;
  }
  float needed = 0;
  for (const std::size_t index : indices)
    for (std::size_t i = 0; i < std::min(weights.size, bones.size); ++i) {
      const float* vertex = &mesh.vertices[index * stride];
      const float bone = vertex[bones.offset + i];
      // Indices are stored as floats: bone 3 needs a list of 4. A negative one or a NaN fails the
      // comparison and asks for INFINITY, which no list satisfies. Bones of weight 0 do not count,
      // whatever their index.
      if (vertex[weights.offset + i] > 0) needed = std::max(needed, bone >= 0 ? std::floor(bone) + 1 : INFINITY);
    }
  return needed;
}

template <class Visit>
void eachNode(const std::vector<NodeData>& nodes, const Visit& visit) {
  for (const NodeData& node : nodes) {
    visit(node);
    eachNode(node.children, visit);
  }
}

}  // namespace

std::string checkModel(const MeshGeometryList& meshes, const NodeDataList& nodes) {
  // The keys are views of ids in the meshes and nodes, which outlive the map.
  std::map<std::string_view, float> bonesOfParts;  // of several parts of one id the first is drawn
  for (const MeshGeometryData& mesh : meshes.meshes) {
    if (const char* fault = checkMesh(mesh)) return fault;
    for (std::size_t part = 0; part < mesh.partIndices.size(); ++part)
      if (!mesh.partIndices[part].empty())
        bonesOfParts.emplace(mesh.getPartId(part), bonesNeeded(mesh, mesh.partIndices[part]));
  }

  std::set<std::string_view> skeleton;
  eachNode(nodes.skeleton, [&](const NodeData& bone) { skeleton.insert(bone.id); });
  std::string fault;
  eachNode(nodes.nodes, [&](const NodeData& node) {
    for (const ModelData& part : node.modelParts) {
      if (part.boneNames.empty()) continue;
      // An id that no mesh has reads as 0 bones here and passes this test.
      if (bonesOfParts[part.meshPartId] > float(part.boneNames.size()))
        fault = "a vertex names a bone that its part lacks";
      if (part.boneNames.size() > mostBones) fault = "a part has more than " + std::to_string(mostBones) + " bones";
      for (const std::string& bone : part.boneNames)
        if (!skeleton.contains(bone)) fault = "the skeleton lacks the bone \"" + bone + "\"";
    }
  });
  return fault;
}

}  // namespace engine
