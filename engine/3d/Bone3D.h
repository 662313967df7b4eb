// A bone of a Skeleton3D. Animations do not set its matrix: each posts a weighted pose, and the bone blends what was
// posted when its place is next worked out. A bone that nobody posts to keeps its last pose.
#pragma once
#include <string>
#include <vector>

#include "engine/foundation/base/RefPtr.h"
#include "engine/foundation/math/Mat4.h"

namespace engine {

class Bone3D : public Ref {
 public:
  static Bone3D* create(const std::string& name, const Mat4& restPose = Mat4::IDENTITY);
  ~Bone3D() override;
  const std::string& getName() const { return name; }

  // ---- The tree ----
  Bone3D* getParent() const { return parent; }
  void addBoneChild(Bone3D* bone);  // expects one that has no other parent
  void clearChildren();

  // ---- The pose ----
  // For this frame. `tag` tells the posters apart; what one leaves out is no move, no turn and no scale.
  void setBlendState(const Vec3* translation, const Quaternion* rotation, const Vec3* scale, const void* tag,
                     float weight);
  void blendLocalMatrix();  // takes up what was posted
  void restoreRestPose();   // also of the bones below

  // ---- The place in the model ----
  const Mat4& getWorldMatrix();     // worked out anew only when it is marked dirty
  void markWorldDirty(bool dirty);  // these two reach the bones below
  void updateWorldMatrices();

 private:
  struct BlendState {
    Vec3 translation;
    Quaternion rotation;
    Vec3 scale = {1, 1, 1};
    float weight = 1;
    const void* tag = nullptr;
  };
  BlendState blended() const;

  std::string name;
  Bone3D* parent = nullptr;
  std::vector<RefPtr<Bone3D>> children;
  Mat4 restPose, local, world;
  bool worldDirty = true;
  std::vector<BlendState> blendStates;
  unsigned postedIn = 0;  // the frame of those states
};

}  // namespace engine
