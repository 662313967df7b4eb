#include "engine/3d/Bone3D.h"

#include <algorithm>
#include <utility>

#include "engine/director/Director.h"
#include "engine/foundation/base/make.h"

namespace engine {

Bone3D* Bone3D::create(const std::string& name, const Mat4& restPose) {
  auto* bone = autoreleased(new Bone3D);
  bone->name = name;
  bone->restPose = bone->local = restPose;
  return bone;
}

Bone3D::~Bone3D() { clearChildren(); }

// ---- The tree ----

void Bone3D::addBoneChild(Bone3D* bone) {
  if (!bone || bone->parent == this) return;
  bone->parent = this;
  children.emplace_back(bone);
}

void Bone3D::clearChildren() {
  for (Bone3D* child : children) child->parent = nullptr;
  children.clear();
}

// ---- The pose ----

void Bone3D::setBlendState(const Vec3* translation, const Quaternion* rotation, const Vec3* scale, const void* tag,
                           float weight) {
  // A sprite that is not drawn takes nothing up.
  const unsigned frame = Director::getInstance()->getTotalFrames();
  if (std::exchange(postedIn, frame) != frame) blendStates.clear();

  const auto found = std::ranges::find(blendStates, tag, &BlendState::tag);
  BlendState& state = found == blendStates.end() ? blendStates.emplace_back() : *found;
  if (translation) state.translation = *translation;
  if (rotation) state.rotation = *rotation;
  if (scale) state.scale = *scale;
  state.weight = weight;
  state.tag = tag;
}

Bone3D::BlendState Bone3D::blended() const {
  float total = 0;
  for (const BlendState& state : blendStates) total += state.weight;
  BlendState sum = {{}, {0, 0, 0, 0}, {}};
  if (total == 0) return sum;
  if (blendStates.size() == 1) return blendStates.front();

  const Quaternion& first = blendStates.front().rotation;
  for (const BlendState& state : blendStates) {
    float share = state.weight / total;
    sum.translation += state.translation * share;
    sum.scale += state.scale * share;
    // q and -q are the same rotation: the one on the first's side takes the short way.
    const auto& [x, y, z, w] = state.rotation;
    if (first.x * x + first.y * y + first.z * z + first.w * w < 0) share = -share;
    Quaternion& q = sum.rotation;
    q = {q.x + x * share, q.y + y * share, q.z + z * share, q.w + w * share};
  }
  sum.rotation.normalize();
  return sum;
}

void Bone3D::blendLocalMatrix() {
  if (blendStates.empty()) return;
  const BlendState pose = blended();
  Mat4::createTranslation(pose.translation, &local);
  local.rotate(pose.rotation);
  local.scale(pose.scale);
  blendStates.clear();
}

void Bone3D::restoreRestPose() {
  local = restPose;
  for (Bone3D* child : children) child->restoreRestPose();
}

// ---- The place in the model ----

const Mat4& Bone3D::getWorldMatrix() {
  if (!worldDirty) return world;
  blendLocalMatrix();
  world = parent ? parent->getWorldMatrix() * local : local;
  worldDirty = false;
  return world;
}

void Bone3D::markWorldDirty(bool dirty) {
  worldDirty = dirty;
  for (Bone3D* child : children) child->markWorldDirty(dirty);
}

void Bone3D::updateWorldMatrices() {
  getWorldMatrix();
  for (Bone3D* child : children) child->updateWorldMatrices();
}

}  // namespace engine
