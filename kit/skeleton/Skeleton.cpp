/*
 * Works out where the bones of one figure stand and where the points of its attachments lie. Each
 * bone's own placement is joined with that of its parent, then the constraints turn some bones and
 * what hangs on them is placed again. Vertices are computed from the matrices of the last pose, so
 * a changed bone shows only after `pose`. Slots keep their colour, attachment and shifts apart
 * from this.
 */
#include "kit/skeleton/Skeleton.h"

#include <numeric>

namespace kit::skeleton {

namespace {

float directionOf(Point line) { return std::atan2(line.y, line.x) / radiansPerDegree; }
float lengthOf(Point line) { return std::hypot(line.x, line.y); }

}  // namespace

// Shifts fit the points of one attachment only, so they go when another is shown and stay when it
// is the same.
void Slot::show(const Attachment* other) {
  if (other != attachment) shifts.clear();
  attachment = other;
}

Skeleton::Skeleton(const SkeletonData& data)
    : data(data), pulls(data.constraints.size()), drawOrder(data.slots.size()), defaultSkin(data.findSkin("default")) {
  for (const BoneData& bone : data.bones) bones.emplace_back().data = &bone;
  for (const SlotData& slot : data.slots) {
    slots.emplace_back().data = &slot;
    // Room for the largest deformation of the slot, so that filling the shifts up to it later
    // allocates nothing.
    slots.back().shifts.reserve(slot.mostShifts);
  }
  setBonesToSetupPose();
  setSlotsToSetupPose();
  pose();
}

// ---- The setup pose ----

void Skeleton::setBonesToSetupPose() {
  for (Bone& bone : bones) bone.own = bone.data->setup;
  std::ranges::transform(data.constraints, pulls.begin(), &ConstraintData::setup);
}

void Skeleton::setSlotsToSetupPose() {
  for (Slot& slot : slots) {
    slot.color = slot.data->color;
    slot.attachment = findAttachment(slot.data->key);
    // Cleared even if the attachment stays the same, since the setup pose has no deformation.
    slot.shifts.clear();
  }
  std::iota(drawOrder.begin(), drawOrder.end(), 0);
}

// ---- Skins ----

bool Skeleton::setSkin(std::string_view name) {
  const Skin* chosen = name.empty() ? nullptr : data.findSkin(name);
  if (!chosen) return false;
  // Without a skin so far, each slot takes its setup attachment from the new one. Otherwise only
  // slots that show something from the old skin change, to the attachment with the same key. Where
  // the new skin has none, the slot keeps what it shows.
  for (Slot& slot : slots) {
    if (skin && (!slot.attachment || slot.attachment != skin->find(slot.attachment->key))) continue;
    if (const Attachment* other = chosen->find(skin ? slot.attachment->key : slot.data->key)) slot.show(other);
  }
  skin = chosen;
  return true;
}

const Attachment* Skeleton::findAttachment(int key) const {
  for (const Skin* each : {skin, defaultSkin})
    if (const Attachment* found = each ? each->find(key) : nullptr) return found;
  return nullptr;
}

// ---- Posing ----

void Skeleton::pose() {
  for (Bone& bone : bones) {
    // Starts again from the animated rotation, or the turns of the last pose would remain.
    bone.posedRotation = bone.own.rotation;
    poseBone(bone);
  }
  for (std::size_t i = 0; i < pulls.size(); ++i) {
    constrain(data.constraints[i], pulls[i]);
    // Placed again after each constraint, so that the next one sees the result. The list is in
    // rising order, so parents come before their children.
    for (int bone : data.constraints[i].moved) poseBone(bones[bone]);
  }
}

void Skeleton::poseBone(Bone& bone) {
  Placement& world = bone.world;
  world = bone.own;
  // Rotations add up, scales multiply for each axis, and two flips cancel each other. The parent
  // must have been posed before.
  world.rotation = inheritedRotation(bone) + bone.posedRotation;
  if (bone.data->parent != none) {
    const Bone& parent = bones[bone.data->parent];
    world.position = parent.matrix * world.position;
    if (bone.data->inheritScale) world.scale = parent.world.scale * world.scale;
    world.flipX ^= parent.world.flipX;
    world.flipY ^= parent.world.flipY;
  }
  bone.matrix = Matrix(world);
}

float Skeleton::inheritedRotation(const Bone& bone) const {
  return bone.data->parent != none && bone.data->inheritRotation ? bones[bone.data->parent].world.rotation : 0;
}

void Skeleton::constrain(const ConstraintData& constraint, Pull pull) {
  Bone& bone = bones[constraint.bone];
  const auto lineTo = [&](const Bone& other) { return bone.world.flip(other.world.position - bone.world.position); };
  const auto turn = [&](Bone& turned, float goal) {
    // Blends from the animated rotation, so a later constraint on the same bone replaces the turn
    // of an earlier one.
    turned.posedRotation = angleBetween(turned.own.rotation, goal, pull.mix);
  };
  const Point toTarget = lineTo(bones[constraint.target]);

  Bone* child = constraint.child == none ? nullptr : &bones[constraint.child];
  const Point toChild = child ? lineTo(*child) : Point{};
  const float upper = lengthOf(toChild), lower = child ? child->data->length * child->world.scale.x : 0;
  const float divisor = 2 * upper * lower;
  // With one bone, or a part without length, there is no triangle to solve: the first bone just
  // aims at the target. This also prevents a division by zero.
  if (divisor == 0) return turn(bone, directionOf(toTarget) - inheritedRotation(bone));

  // The law of cosines. Kept within its range, it stretches the limb towards a target out of reach.
  const float distance = lengthOf(toTarget);
  // With parts of 3 and 4 and a target at 5, the cosine is 0 and the bend 90 degrees. At 10 it is
  // cut to 1, and the limb is straight.
  const float cosine = std::clamp((distance * distance - upper * upper - lower * lower) / divisor, -1.f, 1.f);
  const float bend = std::acos(cosine) * (pull.bendPositive ? 1 : -1);
  // The direction of the upper part: that of the target, less the angle at which the bent limb's
  // end lies. For 3 and 4 this angle is about 53 degrees.
  const float line = directionOf(toTarget) - directionOf({upper + lower * cosine, lower * std::sin(bend)});
  // The child may lie beside the bone's axis, so its present direction is taken off.
  const float worldRotation = bone.world.rotation + line - directionOf(toChild);
  turn(bone, worldRotation - inheritedRotation(bone));
  // Uses the new rotation of the first bone, as its `world` still holds the old one until it is
  // posed again.
  turn(*child, line + bend / radiansPerDegree - (child->data->inheritRotation ? worldRotation : 0));
}

std::span<const Point> Skeleton::computeVertices(const Slot& slot, std::span<Point> room) const {
  const Attachment& attachment = *slot.attachment;
  const std::span<Point> vertices = room.first(attachment.vertexCount());
  const auto point = [&](std::size_t i) {
    return slot.shifts.empty() ? attachment.points[i] : attachment.points[i] + slot.shifts[i];
  };
  if (attachment.kind == Attachment::Kind::SKINNED_MESH) {
    // The loop adds to what is there, and the room may hold points from an earlier use.
    std::ranges::fill(vertices, Point{});
    for (std::size_t i = 0; i < attachment.influences.size(); ++i) {
      const auto [vertex, bone, weight] = attachment.influences[i];
      // Each influence adds its share: x of 0 and 8 with weights 0.25 and 0.75 make 6. Points and
      // shifts are counted by influence here, not by vertex.
      vertices[vertex] = vertices[vertex] + bones[bone].matrix * point(i) * weight;
    }
  } else {
    const Matrix& matrix = bones[slot.data->bone].matrix;
    for (std::size_t i = 0; i < vertices.size(); ++i) vertices[i] = matrix * point(i);
  }
  return vertices;
}

}  // namespace kit::skeleton
