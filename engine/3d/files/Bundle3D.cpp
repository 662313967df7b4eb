/*
 * Opens a ".c3b" or ".c3t" file through BundleFile, keeps it, and answers requests for its
 * sections from that one object. Each section call goes through read, which runs the reader and
 * moves its fault into error; without a successful load before it, the call fails. The path
 * doubles as the mark that the kept file is good: a failure empties it, so the next load parses
 * again. An ".obj" file takes a separate static way that touches none of this state and builds its
 * records from what ObjModelLoader collects.
 */
#include "engine/3d/files/Bundle3D.h"

#include <utility>

#include "engine/3d/files/BundleFile.h"
#include "engine/3d/files/ObjModelLoader.h"
#include "engine/director/Director.h"
#include "engine/platform/files/FileUtils.h"
#include "engine/renderer/gl/gl.h"

namespace engine {

namespace {

// Exists for its initializer, which hands destroyInstance to Director; nothing reads the value.
[[maybe_unused]] const bool registered = [] {
  Director::whenEnded(Bundle3D::destroyInstance);
  return true;
}();

}  // namespace

// Both are defined here because destroying the unique_ptr needs the whole of BundleFile, which the
// header only declares.
Bundle3D::Bundle3D() = default;
Bundle3D::~Bundle3D() = default;

bool Bundle3D::load(const std::string& fullPath) {
  // A path is kept only while error is empty, so this early answer leaves no stale reason behind.
  if (!path.empty() && path == fullPath) return true;
  // Dropped before anything can fail: once a file is refused, sections of the former one are no
  // longer served.
  clear();
  const std::string extension = extensionOf(fullPath);
  if (extension != ".c3b" && extension != ".c3t") {
    error = "it is no kind of file that holds a model";
    return false;
  }
  Data bytes = FileUtils::getInstance()->getDataFromFile(fullPath);
  if (bytes.isNull()) {
    error = "it is missing or empty";
    return false;
  }
  auto opened = extension == ".c3b" ? BundleFile::openBinary(std::move(bytes), folderOf(fullPath))
                                    : BundleFile::openText(bytes, folderOf(fullPath));
  error = opened->fault;
  if (!error.empty()) return false;
  file = std::move(opened);
  path = fullPath;
  return true;
}

void Bundle3D::clear() {
  file = nullptr;
  path.clear();
}

// ---- Sections ----

bool Bundle3D::read(const std::function<void(BundleFile&)>& section) {
  if (file) section(*file);
  // The reason is taken out of the file, so a later section does not inherit it.
  error = file ? std::exchange(file->fault, {}) : "no file is loaded";
  if (!error.empty()) path.clear();
  return error.empty();
}

bool Bundle3D::loadMeshes(MeshGeometryList& meshes) {
  meshes.reset();
  return read([&](BundleFile& bundle) { bundle.readMeshes(meshes); });
}

bool Bundle3D::loadMaterials(ModelMaterialList& materials) {
  materials.reset();
  return read([&](BundleFile& bundle) { bundle.readMaterials(materials); });
}

bool Bundle3D::loadNodes(NodeDataList& nodes) {
  return read([&](BundleFile& bundle) { bundle.readNodes(nodes); });
}

bool Bundle3D::loadSkin(const std::string&, SkinBindingData& skin) {
  skin.reset();
  return read([&](BundleFile& bundle) {
    // A fault met while reading the skin came first and is kept instead of this one.
    if (!bundle.readSkin(skin)) bundle.fail("it has no skin");
  });
}

bool Bundle3D::loadAnimation(const std::string& id, BoneAnimationData& animation) {
  animation.reset();
  return read([&](BundleFile& bundle) { bundle.readAnimation(id, animation); });
}

// ---- An ".obj" file ----

namespace {

MeshGeometryData interleave(const ObjShapes& pool) {
  const struct {
    const std::vector<float>& values;
    std::size_t size;
    VertexAttribUsage usage;
  } streams[] = {{pool.positions, 3, VertexAttribUsage::POSITION},
                 {pool.normals, 3, VertexAttribUsage::NORMAL},
                 {pool.texCoords, 2, VertexAttribUsage::TEX_COORD}};
  MeshGeometryData mesh;
  // Attributes are declared in the order in which the loop below lays down the values. With all
  // three, a vertex takes 3 + 3 + 2 = 8 floats; an empty stream is left out of both.
  for (const auto& [values, size, usage] : streams)
    if (!values.empty()) mesh.addAttribute(std::int64_t(size), GL_FLOAT, usage);
  for (std::size_t vertex = 0; vertex < pool.positions.size() / 3; ++vertex)
    for (const auto& [values, size, usage] : streams)
      if (!values.empty())
        mesh.vertices.insert(mesh.vertices.end(), &values[vertex * size], &values[vertex * size] + size);
  return mesh;
}

}  // namespace

bool Bundle3D::loadObj(MeshGeometryList& meshes, ModelMaterialList& materials, NodeDataList& nodes,
                       const std::string& fullPath, const char* materialFolder, std::string* error) {
  meshes.reset();
  materials.reset();
  nodes.reset();
  ObjShapes pool;
  const std::string fault = ObjModelLoader::parseObj(pool, fullPath, materialFolder);
  if (error) *error = fault;
  if (!fault.empty()) return false;

  MeshGeometryData& mesh = meshes.meshes.emplace_back(interleave(pool));
  for (ObjShape& shape : pool.shapes) {
    // The count before the push is the id: "0" for the first shape, "1" for the next. Part,
    // material and node refer to each other by it.
    const std::string id = std::to_string(mesh.partIds.size());
    mesh.partIds.push_back(id);
    mesh.addPart(std::move(shape.indices));
    ModelMaterialData& material = materials.materials.emplace_back();
    material.id = id;
    if (const std::string& name = shape.material->diffuseTexName; !name.empty())
      material.addDiffuseTexture(folderOf(fullPath) + name);
    NodeData& node = nodes.nodes.emplace_back();
    node.id = shape.name;
    node.modelParts.push_back({id, id, {}, {}});
  }
  return true;
}

}  // namespace engine
