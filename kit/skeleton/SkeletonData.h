// What a skeleton file and its atlas hold. It comes from `load`, which has checked that every number in it leads
// somewhere, and never changes. A Skeleton poses it.
#pragma once
#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "kit/skeleton/Animation.h"

namespace kit::skeleton {

inline constexpr int none = -1;  // in place of the number of a bone or key

struct BoneData {
  std::string name;
  int parent = none;  // it comes before this one
  float length = 0;
  Placement setup;
  bool inheritRotation = true, inheritScale = true;
};

struct ConstraintData {
  int bone, child;  // the child is `none` when one bone is aimed
  int target;
  Pull setup;
  std::vector<int> moved;  // the bone and all below it, parents first
};

struct SlotData {
  std::string name;
  int bone;
  Color color;
  int key;  // of what it shows in the setup pose
  bool additive;
  std::size_t mostShifts = 0;  // of the meshes that animations deform in it
};

struct Attachment {
  enum class Kind { REGION, BOUNDING_BOX, MESH, SKINNED_MESH };
  struct Influence {
    int vertex, bone;
    float weight;
  };

  bool isDrawn() const { return kind != Kind::BOUNDING_BOX; }
  std::size_t vertexCount() const { return kind == Kind::SKINNED_MESH ? texCoords.size() : points.size(); }

  Kind kind = Kind::REGION;
  int key = none;  // one number for each pair of a slot and a name, the same in all skins
  Color color;
  void* texture = nullptr;            // of its page, as the host made it
  std::vector<Point> points;          // the vertices in the slot's bone; of a skinned mesh one for each influence
  std::vector<Influence> influences;  // only of a skinned mesh
  std::vector<Point> texCoords;
  std::vector<std::uint16_t> triangles;
};

struct Skin {
  const Attachment* find(int key) const;  // null when it has none
  std::map<int, Attachment> attachments;
};

struct SkeletonData {
  const Skin* findSkin(std::string_view name) const;  // both null when there is none
  const Animation* findAnimation(std::string_view name) const;

  std::vector<BoneData> bones;
  std::vector<ConstraintData> constraints;
  std::vector<SlotData> slots;  // in the drawing order of the setup pose
  std::map<std::string, Skin, std::less<>> skins;
  std::map<std::string, Animation, std::less<>> animations;
  std::vector<std::shared_ptr<void>> textures;
  std::size_t mostVertices = 0, mostIndices = 0;  // of one attachment
};

// ---- Loading ----

struct Host {
  struct Page {
    void* texture = nullptr;  // null when there is none to be had
    int width = 0, height = 0;
  };
  std::function<std::string(const std::string& path)> readFile;  // empty when it cannot
  std::function<Page(const std::string& path)> createTexture;
  std::function<void(void* texture)> disposeTexture;  // called when the data ends
};

struct Loaded {
  std::unique_ptr<const SkeletonData> data;
  std::string failure;  // without data: one line that names the file and the reason
};

// The scale multiplies positions and lengths.
Loaded load(const std::string& skeletonFile, const std::string& atlasFile, float scale, const Host& host);

}  // namespace kit::skeleton
