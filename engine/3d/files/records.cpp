/*
 * Translates the names in model files into enum and GL values, and derives from the raw mesh data
 * what the file does not say: vertex size, vertex count and bounds. These build on each other:
 * addAttribute fixes the bytes of an attribute, getVertexSize adds them up, getVertexCount divides
 * by the sum, and boundsOf uses both for addPart. Unknown names and ids raise no fault here but
 * give a value that the caller can tell from a real one.
 */
#include "engine/3d/files/records.h"

#include <algorithm>
#include <cctype>
#include <span>
#include <utility>

#include "engine/renderer/gl/gl.h"

namespace engine {

// ---- Names in files ----

namespace {

int placeAmong(std::span<const char* const> names, std::string_view name) {  // -1: it is none of them
  // The string_view makes this a comparison of the texts and not of the pointers.
  const auto found = std::ranges::find(names, name);
  return found == names.end() ? -1 : int(found - names.begin());
}

}  // namespace

// The names must stand in the order of the enum from POSITION on, as the place becomes the value:
// "VERTEX_ATTRIB_NORMAL" is at place 6, and so is NORMAL. The -1 for an unknown name is UNKNOWN.
VertexAttribUsage vertexAttribUsageNamed(std::string_view name) {
  constexpr const char* names[] = {
      "VERTEX_ATTRIB_POSITION",   "VERTEX_ATTRIB_COLOR",        "VERTEX_ATTRIB_TEX_COORD",
      "VERTEX_ATTRIB_TEX_COORD1", "VERTEX_ATTRIB_TEX_COORD2",   "VERTEX_ATTRIB_TEX_COORD3",
      "VERTEX_ATTRIB_NORMAL",     "VERTEX_ATTRIB_BLEND_WEIGHT", "VERTEX_ATTRIB_BLEND_INDEX"};
  return VertexAttribUsage(placeAmong(names, name));
}

// Here UNKNOWN is 0 and the names begin with NONE at 1, hence the added one: "DIFFUSE" at place 1
// becomes 2, and a name not found becomes 0.
TextureUsage textureUsageNamed(std::string_view name) {
  constexpr const char* names[] = {"NONE",      "DIFFUSE", "EMISSIVE", "AMBIENT",      "SPECULAR",
                                   "SHININESS", "NORMAL",  "BUMP",     "TRANSPARENCY", "REFLECTION"};
  return TextureUsage(placeAmong(names, name) + 1);
}

unsigned glValueNamed(std::string_view name) {
  constexpr std::pair<const char*, unsigned> values[] = {
      {"GL_BYTE", GL_BYTE},       {"GL_UNSIGNED_BYTE", GL_UNSIGNED_BYTE},
      {"GL_SHORT", GL_SHORT},     {"GL_UNSIGNED_SHORT", GL_UNSIGNED_SHORT},
      {"GL_INT", GL_INT},         {"GL_UNSIGNED_INT", GL_UNSIGNED_INT},
      {"GL_FLOAT", GL_FLOAT},     {"REPEAT", GL_REPEAT},
      {"CLAMP", GL_CLAMP_TO_EDGE}};
  for (const auto& [known, value] : values)
    if (name == known) return value;
  return 0;
}

// A path of fewer than four characters gives an empty extension, since substr would throw on a
// start beyond the end.
std::string extensionOf(const std::string& path) {
  std::string extension = path.size() < 4 ? "" : path.substr(path.size() - 4);
  // tolower is undefined for negative values, which a plain char can have.
  for (char& letter : extension) letter = char(std::tolower(static_cast<unsigned char>(letter)));
  return extension;
}

// Without a "/" rfind answers npos, which plus one wraps to 0, and the folder is empty.
std::string folderOf(const std::string& path) { return path.substr(0, path.rfind('/') + 1); }

// ---- Meshes ----

void MeshGeometryData::addAttribute(std::int64_t size, unsigned type, VertexAttribUsage usage) {
  // The range is checked at full width, before the size is narrowed to int.
  const int components = size >= 1 && size <= 4 ? int(size) : 0;
  attributes.push_back({components, type, usage, components * int(sizeof(float))});
}

void MeshGeometryData::addPart(std::vector<std::uint16_t> indices) {
  // Has to come before the move, which takes the indices away.
  partBounds.push_back(boundsOf(indices));
  partIndices.push_back(std::move(indices));
}

int MeshGeometryData::getVertexSize() const {
  int size = 0;
  for (const MeshVertexAttribute& attribute : attributes) size += attribute.byteSize;
  return size;
}

std::size_t MeshGeometryData::getVertexCount() const {
  // In floats: with a stride of 8, twenty floats hold 2 whole vertices. A mesh without attributes
  // has a stride of 0 and no vertices, and nothing is divided.
  const std::size_t stride = std::size_t(getVertexSize()) / sizeof(float);
  return stride ? vertices.size() / stride : 0;
}

const std::string& MeshGeometryData::getPartId(std::size_t part) const {
  static const std::string none;
  return part < partIds.size() ? partIds[part] : none;
}

AABB MeshGeometryData::boundsOf(const std::vector<std::uint16_t>& indices) const {
  const std::size_t stride = std::size_t(getVertexSize()) / sizeof(float), count = getVertexCount();
  AABB bounds;
  for (const std::size_t index : indices) {
    // Also keeps the lines below from a mesh without attributes: its count is 0, so no index gets
    // as far as front().
    if (index >= count) continue;
    // Room for the four components an attribute may have. Those that are not given stay 0, so a
    // flat position lies at z = 0.
    float position[4] = {};
    std::copy_n(&vertices[index * stride], attributes.front().size, position);
    const Vec3 point(position[0], position[1], position[2]);
    bounds.updateMinMax(&point, 1);
  }
  return bounds;
}

// ---- Materials ----

const MaterialTexture* ModelMaterialData::findTexture(TextureUsage usage) const {
  const auto found = std::ranges::find(textures, usage, &MaterialTexture::usage);
  return found == textures.end() ? nullptr : &*found;
}

// The answer points into the list and holds only until the list changes.
const ModelMaterialData* ModelMaterialList::find(const std::string& id) const {
  const auto found = std::ranges::find(materials, id, &ModelMaterialData::id);
  return found == materials.end() ? nullptr : &*found;
}

// ---- Nodes ----

void ModelData::reset() {
  // Both go together, since the poses belong to the names by their places.
  boneNames.clear();
  inverseBindPoses.clear();
}

}  // namespace engine
