// One figure of a SkeletonData, with its own values for all that animations change. After changing them, `pose` works
// out where the bones stand, and `computeVertices` where a slot's triangles lie. It draws nothing.
#pragma once
#include <span>
#include <string_view>
#include <vector>

#include "kit/skeleton/SkeletonData.h"

namespace kit::skeleton {

struct Bone {
  const BoneData* data = nullptr;
  Placement own;  // in its parent, as animations leave it

  // ---- Of the last pose ----
  float posedRotation = 0;  // its own, after the constraints
  Placement world;
  Matrix matrix;  // of `world`: so a bone is never sheared
};

struct Slot {
  void show(const Attachment* other);  // null for nothing

  const SlotData* data = nullptr;
  Color color;
  const Attachment* attachment = nullptr;
  std::vector<Point> shifts;  // none, or one for each point of the attachment
};

class Skeleton {
 public:
  explicit Skeleton(const SkeletonData& data);  // which outlives it; posed in the setup pose

  // ---- The setup pose; the bones move with the next `pose` ----
  void setBonesToSetupPose();
  void setSlotsToSetupPose();

  // ---- Skins ----
  bool setSkin(std::string_view name);              // false, and nothing changes, for an unknown one
  const Attachment* findAttachment(int key) const;  // in the chosen skin, then in "default"; else null

  // ---- Posing ----
  void pose();
  // Fills the beginning of `room`, and answers that part. Expects an attachment, and room for `data.mostVertices`.
  std::span<const Point> computeVertices(const Slot& slot, std::span<Point> room) const;

  const SkeletonData& data;
  std::vector<Bone> bones;  // these three in the order of the data
  std::vector<Pull> pulls;
  std::vector<Slot> slots;
  std::vector<int> drawOrder;  // numbers of slots, the first at the back
  Color color;
  double time = 0;

 private:
  void poseBone(Bone& bone);
  float inheritedRotation(const Bone& bone) const;
  void constrain(const ConstraintData& constraint, Pull pull);

  const Skin* skin = nullptr;
  const Skin* defaultSkin;
};

}  // namespace kit::skeleton
