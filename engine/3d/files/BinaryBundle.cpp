// The ".c3b" format: a table of sections, then numbers with the low byte first, and texts that begin with their length.
#include <algorithm>
#include <utility>

#include "engine/3d/files/BundleFile.h"
#include "engine/foundation/base/ByteReader.h"
#include "engine/foundation/base/Data.h"
#include "engine/renderer/gl/gl.h"

namespace engine {

namespace {

enum class Section : std::uint32_t { NODES = 2, ANIMATIONS = 3, MATERIALS = 16, MESHES = 34, MESH_SKIN = 36 };

struct BundleReference {
  std::string id;
  Section type;
  std::uint32_t offset;
};

VertexAttribUsage usageOfCode(std::uint32_t code) {  // of the layout with one mesh
  using enum VertexAttribUsage;
  constexpr VertexAttribUsage usages[] = {POSITION,    COLOR,  TEX_COORD,    NORMAL,     BLEND_WEIGHT,
                                          BLEND_INDEX, NORMAL, BLEND_WEIGHT, BLEND_INDEX};
  return code < std::size(usages) ? usages[code] : UNKNOWN;
}

class BinaryBundle : public BundleFile {
 public:
  BinaryBundle(Data data, const std::string& folder) : BundleFile(folder), bytes(std::move(data)), in(bytes.span()) {
    if (in.text(4) != std::string_view("C3B\0", 4)) fail("it is no binary model");
    const int major = in.u8(), minor = in.u8();
    layout = BundleLayout::of(true, std::to_string(major) + "." + std::to_string(minor));
    repeat([&] { references.push_back({needed("a section's id"), Section(in.u32()), in.u32()}); });
  }

  // ---- Meshes ----

  void readMeshes(MeshGeometryList& list) override {
    if (!find(Section::MESHES)) return fail("it has no meshes");
    const bool alone = layout.meshes == BundleLayout::Meshes::ONE;
    repeat(alone ? 1 : in.u32(), [&] {
      MeshGeometryData mesh = alone ? onlyMesh() : listedMesh();
      if (ok() && (mesh.attributes.empty() || mesh.vertices.empty())) fail("a mesh has no vertices");
      if (ok()) list.meshes.push_back(std::move(mesh));
    });
  }

  MeshGeometryData onlyMesh() {
    MeshGeometryData mesh;
    repeat([&] {
      const VertexAttribUsage usage = usageOfCode(in.u32());
      mesh.addAttribute(in.u32(), GL_FLOAT, usage);
    });
    mesh.vertices = numbers<float>();
    mesh.vertexFloatCount = int(mesh.vertices.size());
    mesh.addPart(numbers<std::uint16_t>());
    return mesh;
  }

  MeshGeometryData listedMesh() {
    MeshGeometryData mesh;
    repeat([&] {
      const std::uint32_t size = in.u32();
      const unsigned type = glValueNamed(text());
      mesh.addAttribute(size, type, vertexAttribUsageNamed(text()));
    });
    mesh.attributeCount = int(mesh.attributes.size());
    mesh.vertices = numbers<float>();
    repeat([&] {
      mesh.partIds.push_back(text());
      mesh.addPart(numbers<std::uint16_t>());
    });
    mesh.partCount = int(mesh.partIndices.size());
    return mesh;
  }

  // ---- Materials ----

  void readMaterials(ModelMaterialList& list) override {
    if (!find(Section::MATERIALS)) return fail("it has no materials");
    if (layout.materials == BundleLayout::Materials::LIST)
      return repeat([&] {
        ModelMaterialData material = listedMaterial();
        if (ok()) list.materials.push_back(std::move(material));
      });

    const bool alone = layout.materials == BundleLayout::Materials::NAME;
    for (std::uint32_t left = alone ? 1 : in.u32(); ok() && left > 0; --left) {
      const std::string name = alone ? needed("a texture's file name") : text();
      if (!ok() || name.empty()) break;
      list.materials.emplace_back().addDiffuseTexture(folder + name);
    }
  }

  ModelMaterialData listedMaterial() {
    ModelMaterialData material;
    material.id = text();
    in.skip(14 * sizeof(float));  // colours, opacity, shininess
    repeat([&] {
      MaterialTexture& texture = material.textures.emplace_back();
      texture.id = needed("a texture's id");
      texture.fileName = folder + needed("a texture's file name");
      in.skip(4 * sizeof(float));  // offset and scale of its coordinates
      texture.usage = textureUsageNamed(text());
      texture.wrapS = glValueNamed(text());
      texture.wrapT = glValueNamed(text());
    });
    return material;
  }

  // ---- Nodes and skin ----

  void readNodeTrees(NodeDataList& list) override {
    if (!find(Section::NODES)) return;
    repeat([&] {
      bool isSkeleton = false;
      NodeData root = node(1, isSkeleton);
      if (ok() && !isLeftOut(root)) (isSkeleton ? list.skeleton : list.nodes).push_back(std::move(root));
    });
  }

  NodeData node(int level, bool& isSkeleton) {  // a flag anywhere in a tree makes all of it a skeleton
    NodeData result;
    if (!mayDescendTo(level)) return result;
    result.id = text();
    if (in.u8()) isSkeleton = true;
    result.transform = matrix();
    repeat([&] { result.modelParts.push_back(modelPart()); });
    repeat([&] {
      NodeData child = node(level + 1, isSkeleton);
      if (!isLeftOut(child)) result.children.push_back(std::move(child));
    });
    return result;
  }

  ModelData modelPart() {
    ModelData part;
    part.meshPartId = text();
    part.materialId = text();
    namedPoses(part.boneNames, part.inverseBindPoses);
    repeat([&] { in.skip(in.u32() * sizeof(std::uint32_t)); });  // which textures use which coordinates
    return part;
  }

  void namedPoses(std::vector<std::string>& names, std::vector<Mat4>& poses) {
    repeat([&] {
      names.push_back(text());
      poses.push_back(matrix());
    });
  }

  bool readSkin(SkinBindingData& skin) override {
    if (!find(Section::MESH_SKIN)) return false;
    text();
    matrix();  // the bind shape
    namedPoses(skin.skinBoneNames, skin.inverseBindPoses);
    const std::string root = text();
    skin.rootBoneIndex = skin.placeBone(root, matrix());
    repeat([&] {
      const std::string bone = text(), parent = text();
      skin.link(parent, skin.placeBone(bone, matrix()));
    });
    return true;
  }

  // ---- Animations ----

  void readAnimation(const std::string& id, BoneAnimationData& animation) override {
    const bool hasOwnSection = layout.animations == BundleLayout::Animations::SECTIONS && !id.empty();
    if (find(Section::ANIMATIONS, hasOwnSection ? id + "animation" : ""))
      for (auto left = layout.animations == BundleLayout::Animations::COUNTED ? in.u32() : 1; ok() && left > 0;
           --left) {
        const std::string found = text();
        animation.duration = in.f32();
        repeat([&] { boneKeys(animation); });
        if (id.empty() || id == found) return;
        animation.reset();
      }
    fail("it has no such animation");
  }

  void boneKeys(BoneAnimationData& animation) {
    enum { ROTATION = 1, SCALE = 2, TRANSLATION = 4 };
    const std::string bone = text();
    auto& rotations = animation.rotationKeys[bone];
    auto& scales = animation.scaleKeys[bone];
    auto& translations = animation.translationKeys[bone];
    repeat([&] {
      const float time = in.f32();
      const int channels = layout.keys == BundleLayout::Keys::FLAGGED ? in.u8() : ROTATION | SCALE | TRANSLATION;
      if (channels & ROTATION) rotations.push_back({time, {in.f32(), in.f32(), in.f32(), in.f32()}});
      if (channels & SCALE) scales.push_back({time, {in.f32(), in.f32(), in.f32()}});
      if (channels & TRANSLATION) translations.push_back({time, {in.f32(), in.f32(), in.f32()}});
    });
  }

 private:
  bool find(Section type, const std::string& id = "") {  // goes to the first section of its kind
    const auto found = std::ranges::find_if(references, [&](const BundleReference& reference) {
      return reference.type == type && (id.empty() || reference.id == id);
    });
    if (found == references.end()) return false;
    in = ByteReader(bytes.span());
    in.seek(found->offset);
    return true;
  }

  bool ok() {
    if (!in.ok()) fail("it ends too early");
    return fault.empty();
  }

  // Every item takes some bytes, so the end of the file bounds whatever a count claims.
  template <class Read>
  void repeat(std::uint32_t count, const Read& readItem) {
    for (; ok() && count > 0; --count) readItem();
  }
  template <class Read>
  void repeat(const Read& readItem) {
    repeat(in.u32(), readItem);
  }

  template <class Number>
  std::vector<Number> numbers() {  // after their count
    ByteReader items(in.take(in.u32() * sizeof(Number)));
    std::vector<Number> result(items.size() / sizeof(Number));
    for (Number& number : result) number = items.read<Number>();
    return result;
  }

  Mat4 matrix() {
    Mat4 result;
    for (float& element : result.m) element = in.f32();
    return result;
  }

  std::string text() { return in.text(in.u32()); }
  std::string needed(const std::string& what) {  // a text that must not be empty
    std::string result = text();
    if (ok() && result.empty()) fail(what + " is empty");
    return result;
  }

  const Data bytes;
  ByteReader in;
  std::vector<BundleReference> references;
};

}  // namespace

std::unique_ptr<BundleFile> BundleFile::openBinary(Data bytes, const std::string& folder) {
  return std::make_unique<BinaryBundle>(std::move(bytes), folder);
}

}  // namespace engine
