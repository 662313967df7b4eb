// What the readers make of a model file: plain values that know nothing of GL or of nodes. They tell what the file
// says, sound or not; checkModel stands between them and whoever builds on them.
#pragma once
#include <cstdint>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "engine/3d/volumes/AABB.h"
#include "engine/foundation/math/Mat4.h"

namespace engine {

// ---- Names in files ----

// From POSITION on, they are the semantics of a VertexData.
enum class VertexAttribUsage : int {
  UNKNOWN = -1,
  POSITION,
  COLOR,
  TEX_COORD,
  TEX_COORD1,
  TEX_COORD2,
  TEX_COORD3,
  NORMAL,
  BLEND_WEIGHT,
  BLEND_INDEX,
};
enum class TextureUsage : int {
  UNKNOWN,
  NONE,
  DIFFUSE,
  EMISSIVE,
  AMBIENT,
  SPECULAR,
  SHININESS,
  NORMAL,
  BUMP,
  TRANSPARENCY,
  REFLECTION,
};

VertexAttribUsage vertexAttribUsageNamed(std::string_view name);
TextureUsage textureUsageNamed(std::string_view name);
unsigned glValueNamed(std::string_view name);  // of a component type or a wrap mode; 0 for any other name

std::string extensionOf(const std::string& path);  // its last four characters, in lower case
std::string folderOf(const std::string& path);     // with the last "/"

// ---- Meshes ----

struct MeshVertexAttribute {
  int size = 0;       // components
  unsigned type = 0;  // GL's, of a component
  VertexAttribUsage usage = VertexAttribUsage::UNKNOWN;
  int byteSize = 0;  // four for each component, whatever its type
};

struct MeshGeometryData {
  std::vector<float> vertices;  // interleaved, in the order of the attributes
  int vertexFloatCount = 0;     // the three counts are what the file declares, and 0 where it does not
  std::vector<std::vector<std::uint16_t>> partIndices;  // triangles
  std::vector<std::string> partIds;                     // empty in formats without them
  std::vector<AABB> partBounds;
  int partCount = 0;
  std::vector<MeshVertexAttribute> attributes;
  int attributeCount = 0;

  void addAttribute(std::int64_t size, unsigned type, VertexAttribUsage usage);  // a size other than 1 to 4 becomes 0
  void addPart(std::vector<std::uint16_t> indices);                              // after attributes and vertices
  int getVertexSize() const;                                                     // bytes
  std::size_t getVertexCount() const;                                            // of whole ones
  const std::string& getPartId(std::size_t part) const;
  AABB boundsOf(const std::vector<std::uint16_t>& indices) const;  // of those among them that have a vertex
};

struct MeshGeometryList {
  std::vector<MeshGeometryData> meshes;
  void reset() { meshes.clear(); }
};

// ---- Materials ----

struct MaterialTexture {
  std::string id;
  std::string fileName;  // with the model's folder
  TextureUsage usage = TextureUsage::DIFFUSE;
  unsigned wrapS = 0x812F, wrapT = 0x812F;  // GL_CLAMP_TO_EDGE
};

struct ModelMaterialData {
  std::vector<MaterialTexture> textures;
  std::string id;

  void addDiffuseTexture(const std::string& fileName) { textures.emplace_back().fileName = fileName; }
  const MaterialTexture* findTexture(TextureUsage usage) const;  // the first of them, or null
};

struct ModelMaterialList {
  std::vector<ModelMaterialData> materials;
  void reset() { materials.clear(); }
  const ModelMaterialData* find(const std::string& id) const;  // the first of them, or null
};

// ---- Nodes ----

struct ModelData {  // a part of a mesh as a node draws it
  std::string meshPartId, materialId;
  std::vector<std::string> boneNames;  // in the order of the vertices' blend indices
  std::vector<Mat4> inverseBindPoses;  // one for each of them

  void reset();  // keeps the ids
};

struct NodeData {
  static constexpr int MOST_LEVELS = 256;  // the readers see to it: trees are walked by recursion

  std::string id;
  Mat4 transform;
  std::vector<ModelData> modelParts;  // none for a bone
  std::vector<NodeData> children;

  void reset() { *this = {}; }
};

struct NodeDataList {
  std::vector<NodeData> skeleton, nodes;  // the roots of bones, and of what is drawn
  void reset() { *this = {}; }
};

// ---- Animations: key times are fractions of the duration ----

template <class Value>
struct Keyframe {
  float time = 0;
  Value value;
};
using Vec3Keyframe = Keyframe<Vec3>;
using QuatKeyframe = Keyframe<Quaternion>;

struct BoneAnimationData {  // a bone that has keys stands in all three maps
  std::map<std::string, std::vector<Vec3Keyframe>> translationKeys;
  std::map<std::string, std::vector<QuatKeyframe>> rotationKeys;
  std::map<std::string, std::vector<Vec3Keyframe>> scaleKeys;
  float duration = 0;  // seconds

  void reset() { *this = {}; }
};

}  // namespace engine
