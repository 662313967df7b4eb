// The ".c3t" format: one JSON document.
#include <algorithm>
#include <utility>

#include "engine/3d/files/BundleFile.h"
#include "engine/foundation/base/Data.h"
#include "kit/json.h"

namespace engine {

namespace {

namespace json = kit::json;
using Json = json::Value;

// A member written as null counts as absent too, so whatever is optional below is skipped then and
// not reported.
bool has(const Json& object, const char* name) { return !json::member(object, name).IsNull(); }

// Holds the parsed document and answers each reader from it. A fault does not break off the
// reading: the helpers at the end record it and hand back an empty value, so the readers need no
// test after each member. They look at the fault before they add a mesh, a material or a root
// node.
class TextBundle : public BundleFile {
 public:
  TextBundle(const Data& bytes, const std::string& folder) : BundleFile(folder) {
    if (const auto error = json::parse(bytes.span(), file)) fail(*error);
    // A version written as an array stands for "1.2". Anything else has to be a string; without
    // one there is a fault, and the layout is chosen for an empty version.
    layout = BundleLayout::of(false, json::member(file, "version").IsArray() ? "1.2" : text(file, "version"));
  }

  // ---- Meshes ----

  void readMeshes(MeshGeometryList& list) override {
    // The mesh is read before this runs, so a fault in the mesh itself keeps it out, and every
    // later one with it.
    const auto add = [&](MeshGeometryData mesh) {
      if (fault.empty()) list.meshes.push_back(std::move(mesh));
    };
    // The single mesh is required: a missing or empty "mesh" is a fault. A file without "meshes"
    // is accepted and leaves the list empty.
    if (layout.meshes == BundleLayout::Meshes::ONE) return add(onlyMesh(item(file, "mesh", 0)));
    for (const Json& mesh : optionalList(file, "meshes")) add(listedMesh(mesh));
  }

  // Must come first for any mesh, since addPart needs the attributes to find the vertices of an
  // index. Unknown type and usage names are no fault here; they become 0 and UNKNOWN.
  MeshGeometryData withAttributesOf(const Json& object) {
    MeshGeometryData mesh;
    for (const Json& attribute : list(object, "attributes"))
      mesh.addAttribute(integer(attribute, "size"), glValueNamed(text(attribute, "type")),
                        vertexAttribUsageNamed(text(attribute, "attribute")));
    mesh.attributeCount = int(mesh.attributes.size());
    return mesh;
  }

  MeshGeometryData onlyMesh(const Json& object) {
    MeshGeometryData mesh = withAttributesOf(object);
    const Json& body = item(object, "body", 0);
    // "vertexsize" counts floats, not vertices or bytes: 3 vertices of 8 floats make 24. The
    // vertices have to be in place before addPart, which computes the bounds from them.
    mesh.vertices = cut(numbers(body, "vertices"), integer(body, "vertexsize"), "vertices");
    mesh.vertexFloatCount = int(mesh.vertices.size());
    mesh.addPart(cut(indices(body), integer(body, "indexnum"), "indices"));
    return mesh;
  }

  MeshGeometryData listedMesh(const Json& object) {
    MeshGeometryData mesh = withAttributesOf(object);
    mesh.vertices = numbers(object, "vertices");
    mesh.vertexFloatCount = int(mesh.vertices.size());
    // Id and indices are added in the same round, so that an id has the same place in partIds as
    // its triangles in partIndices.
    for (const Json& part : list(object, "parts")) {
      mesh.partIds.push_back(text(part, "id"));
      mesh.addPart(indices(part));
    }
    mesh.partCount = int(mesh.partIndices.size());
    return mesh;
  }

  std::vector<std::uint16_t> indices(const Json& object) {
    std::vector<std::uint16_t> result;
    // An entry that is no integer is a fault and leaves a 0 in its place.
    for (const Json& index : list(object, "indices"))
      result.push_back(std::uint16_t(given(json::integer(index), "indices")));
    return result;
  }

  // ---- Materials ----

  void readMaterials(ModelMaterialList& result) override {
    const auto add = [&](ModelMaterialData material) {
      if (fault.empty()) result.materials.push_back(std::move(material));
    };
    if (layout.materials == BundleLayout::Materials::LIST) {
      for (const Json& material : list(file, "materials")) add(listedMaterial(material));
      return;
    }
    // These layouts make a single material. With NAMES every entry gives it one more texture.
    // Otherwise only the first entry counts, and of its "base" only the first item.
    const auto entries = list(file, "material");
    ModelMaterialData material;
    if (layout.materials == BundleLayout::Materials::NAMES) {
      for (const Json& entry : entries) material.addDiffuseTexture(folder + text(entry, "textures"));
    } else {
      // A first entry without "base" means a model without material, which is no fault.
      if (entries.empty() || !has(entries[0], "base")) return;
      material.addDiffuseTexture(folder + text(item(entries[0], "base", 0), "filename"));
    }
    add(std::move(material));
  }

  ModelMaterialData listedMaterial(const Json& object) {
    ModelMaterialData material;
    material.id = text(object, "id");
    // The reference stays good for the round, because the list grows only at the start of the next
    // one.
    for (const Json& entry : optionalList(object, "textures")) {
      MaterialTexture& texture = material.textures.emplace_back();
      texture.fileName = folder + text(entry, "filename");
      texture.usage = textureUsageNamed(text(entry, "type"));
      // Without a wrap mode the texture keeps the clamping that MaterialTexture starts with.
      if (has(entry, "wrapModeU")) texture.wrapS = glValueNamed(text(entry, "wrapModeU"));
      if (has(entry, "wrapModeV")) texture.wrapT = glValueNamed(text(entry, "wrapModeV"));
    }
    return material;
  }

  // ---- Nodes and skin ----

  void readNodeTrees(NodeDataList& list) override {
    for (const Json& object : optionalList(file, "nodes")) {
      const bool isSkeleton =
          has(object, "skeleton") && given(json::boolean(json::member(object, "skeleton")), "skeleton");
      // Roots are level 1. The flag is read on roots alone and decides for the whole tree below
      // whether it holds bones or what is drawn.
      NodeData root = node(object, 1);
      if (fault.empty() && !isLeftOut(root)) (isSkeleton ? list.skeleton : list.nodes).push_back(std::move(root));
    }
  }

  // Asks about the level before it reads anything, which bounds the recursion for a deeply nested
  // file. A refused node comes back empty.
  NodeData node(const Json& object, int level) {
    NodeData result;
    if (!mayDescendTo(level)) return result;
    result.id = text(object, "id");
    result.transform = matrix(object, "transform");
    for (const Json& part : optionalList(object, "parts")) result.modelParts.push_back(modelPart(part));
    // A child is read with its whole subtree before isLeftOut judges it and before it moves into
    // its parent.
    for (const Json& below : optionalList(object, "children"))
      if (NodeData child = node(below, level + 1); !isLeftOut(child)) result.children.push_back(std::move(child));
    return result;
  }

  ModelData modelPart(const Json& object) {
    ModelData part;
    part.meshPartId = text(object, "meshpartid");
    part.materialId = text(object, "materialid");
    // Name and pose are added together, so the nth pose belongs to the nth name. A bone without
    // "transform" gets the identity.
    for (const Json& bone : optionalList(object, "bones")) {
      part.boneNames.push_back(text(bone, "node"));
      part.inverseBindPoses.push_back(matrix(bone, "transform"));
    }
    return part;
  }

  // False means that the file has no skin, and is no fault. True says only that there is one;
  // whether it was read without a fault must be asked separately. The first item of "skin" lists
  // the bones that move vertices, the second is the root of the bone tree.
  bool readSkin(SkinBindingData& skin) override {
    const auto halves = optionalList(file, "skin");
    if (halves.empty() || !has(halves[0], "bones")) return false;
    // All of these names have to be known before readBone starts, because placeBone makes a node
    // bone of any name it does not find.
    for (const Json& bone : list(halves[0], "bones")) {
      skin.addSkinBoneName(text(bone, "node"));
      skin.inverseBindPoses.push_back(matrix(bone, "bindshape"));
    }
    readBone(item(file, "skin", 1), nullptr, 1, skin);
    return true;
  }

  // The parent is null for the root only. A bone is placed before its children, so link finds the
  // parent named already. The pointer leads to the caller's local name, which outlives the
  // recursion below it.
  void readBone(const Json& object, const std::string* parent, int level, SkinBindingData& skin) {
    if (!mayDescendTo(level)) return;
    const std::string name = text(object, "id");
    const int index = skin.placeBone(name, matrix(object, "tansform"));  // so the files spell it
    if (parent)
      skin.link(*parent, index);
    else
      skin.rootBoneIndex = index;
    for (const Json& child : optionalList(object, "children")) readBone(child, &name, level + 1, skin);
  }

  // ---- Animations ----

  void readAnimation(const std::string& id, BoneAnimationData& animation) override {
    // Points into the document and not to a copy. With an empty id the ids are not even read, so
    // an animation without one can still be found.
    const Json* found = nullptr;  // the first of all, or the last of that id
    for (const Json& object :
         optionalList(file, layout.meshes == BundleLayout::Meshes::ONE ? "animation" : "animations"))
      if (id.empty() ? !found : text(object, "id") == id) found = &object;
    if (!found) return fail("it has no such animation");
    animation.duration = number(*found, "length");
    for (const Json& bone : list(*found, "bones")) boneKeys(bone, animation);
  }

  // A bone without "keyframes" gets no entry at all. With them it gets one in all three maps, even
  // where a list stays empty, as BoneAnimationData promises. If a bone is listed twice, its later
  // keys are appended.
  void boneKeys(const Json& object, BoneAnimationData& animation) {
    const std::string bone = text(object, "boneId");
    if (!has(object, "keyframes")) return;
    auto& translations = animation.translationKeys[bone];
    auto& rotations = animation.rotationKeys[bone];
    auto& scales = animation.scaleKeys[bone];
    for (const Json& key : list(object, "keyframes")) {
      const float time = number(key, "keytime");
      // A key may hold any of the three channels. One that is absent or too short comes back
      // empty, and the tests below then keep v[0] and the rest from being read. Of four numbers
      // for a translation the first three count.
      const auto channel = [&](const char* name, int size) {
        return has(key, name) ? cut(numbers(key, name), size, name) : std::vector<float>();
      };
      if (const auto v = channel("translation", 3); !v.empty()) translations.push_back({time, {v[0], v[1], v[2]}});
      if (const auto v = channel("rotation", 4); !v.empty()) rotations.push_back({time, {v[0], v[1], v[2], v[3]}});
      if (const auto v = channel("scale", 3); !v.empty()) scales.push_back({time, {v[0], v[1], v[2]}});
    }
  }

 private:
  // ---- Members: one that is missing or of another kind is a fault, and reads as nothing ----

  template <class T>
  T given(const std::optional<T>& value, const char* name) {
    if (!value) failOn(name, "is missing or of the wrong kind");
    return value.value_or(T());
  }
  void failOn(const char* name, const char* what) { fail(std::string("\"") + name + "\" " + what); }

  std::string text(const Json& object, const char* name) {
    return std::string(given(json::text(json::member(object, name)), name));
  }
  int integer(const Json& object, const char* name) { return given(json::integer(json::member(object, name)), name); }
  float number(const Json& object, const char* name) {
    return given(json::finiteFloat(json::member(object, name)), name);
  }

  // A view into the document, valid as long as that is. An empty array is a proper list and no
  // fault.
  std::span<const Json> list(const Json& object, const char* name) {
    const Json& value = json::member(object, name);
    return given(value.IsArray() ? std::optional(json::items(value)) : std::nullopt, name);
  }
  // Only absence is forgiven: a member that is there but no array is still a fault.
  std::span<const Json> optionalList(const Json& object, const char* name) {
    return has(object, name) ? list(object, name) : std::span<const Json>();
  }
  const Json& item(const Json& object, const char* name, std::size_t index) {
    static const Json nothing;
    const auto items = list(object, name);
    if (index < items.size()) return items[index];
    failOn(name, "is too short");
    return nothing;
  }

  // A wrong element is a fault and reads as 0, so the numbers after it keep their places.
  std::vector<float> numbers(const Json& object, const char* name) {
    std::vector<float> result;
    for (const Json& value : list(object, name)) result.push_back(given(json::finiteFloat(value), name));
    return result;
  }
  template <class Number>
  std::vector<Number> cut(std::vector<Number> values, int count, const char* name) {  // the surplus is dropped
    // A negative count turns into a huge one here and so is "too short" as well. With a count of
    // 6, seven values become six, and five become none.
    const bool enough = std::size_t(count) <= values.size();
    if (!enough) failOn(name, "is too short");
    values.resize(enough ? std::size_t(count) : 0);
    return values;
  }
  Mat4 matrix(const Json& object, const char* name) {  // the identity, as far as no numbers are given
    Mat4 result;
    const std::vector<float> values = has(object, name) ? numbers(object, name) : std::vector<float>();
    // Twelve numbers replace the first twelve elements and leave the last four as they were;
    // numbers beyond the matrix are ignored.
    std::copy_n(values.begin(), std::min(values.size(), std::size(result.m)), result.m);
    return result;
  }

  // The lists and items that the helpers hand out lie in here, so it must not change after the
  // constructor has filled it.
  json::Document file;
};

}  // namespace

// Answers a bundle even when the text cannot be parsed; the fault is then recorded in the bundle.
std::unique_ptr<BundleFile> BundleFile::openText(const Data& bytes, const std::string& folder) {
  return std::make_unique<TextBundle>(bytes, folder);
}

}  // namespace engine
