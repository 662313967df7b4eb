#include "engine/physics/PhysicsJoints.h"

#include "engine/foundation/base/log.h"
#include "engine/physics/PhysicsBody.h"
#include "engine/scene/core/Node.h"

namespace engine {

namespace {

using Values = PhysicsJoint::Values;

bool admitsAnchors(std::initializer_list<Vec2> anchors) { return gate::admits("an anchor", gate::PLACE, anchors); }

bool admitsSpring(float stiffness, float damping) {
  return gate::admits("a stiffness", gate::FINITE, stiffness) && gate::admits("a damping", gate::FINITE, damping);
}

Values pivotAt(const PhysicsBody* a, const PhysicsBody* b, const Vec2& anchor) {
  Values values;
  values.anchor1 = a->world2Local(anchor);
  values.anchor2 = b->world2Local(anchor);
  return values;
}

// With the length that lies between the anchors now.
Values spanning(const PhysicsBody* a, const PhysicsBody* b, const Vec2& anchor1, const Vec2& anchor2) {
  Values values;
  values.anchor1 = anchor1;
  values.anchor2 = anchor2;
  values.length = values.max = (b->local2World(anchor2) - a->local2World(anchor1)).length();
  return values;
}

}  // namespace

// ---- Joints of places ----

PhysicsJointFixed* PhysicsJointFixed::construct(PhysicsBody* a, PhysicsBody* b, const Vec2& anchor) {
  if (!admits(a, b) || !admitsAnchors({anchor})) return nullptr;
  if (!a->getNode() || !b->getNode()) {
    log("Physics: a fixed joint of a body without a node is refused");
    return nullptr;
  }
  a->getNode()->setPosition(anchor);
  b->getNode()->setPosition(anchor);
  auto* joint = make<PhysicsJointFixed>(Kind::FIXED, a, b, pivotAt(a, b, anchor));
  joint->setCollisionEnable(false);
  return joint;
}

PhysicsJointPin* PhysicsJointPin::construct(PhysicsBody* a, PhysicsBody* b, const Vec2& anchor) {
  if (!admits(a, b) || !admitsAnchors({anchor})) return nullptr;
  return make<PhysicsJointPin>(Kind::PIN, a, b, pivotAt(a, b, anchor));
}

PhysicsJointLimit* PhysicsJointLimit::construct(PhysicsBody* a, PhysicsBody* b, const Vec2& anchor1,
                                                const Vec2& anchor2) {
  if (!admits(a, b) || !admitsAnchors({anchor1, anchor2})) return nullptr;
  return make<PhysicsJointLimit>(Kind::LIMIT, a, b, spanning(a, b, anchor1, anchor2));
}

PhysicsJointLimit* PhysicsJointLimit::construct(PhysicsBody* a, PhysicsBody* b, const Vec2& anchor1,
                                                const Vec2& anchor2, float min, float max) {
  if (!gate::admits("a limit", gate::LIMIT, Vec2(min, max))) return nullptr;
  PhysicsJointLimit* joint = construct(a, b, anchor1, anchor2);
  if (!joint) return nullptr;
  joint->values.min = min;
  joint->values.max = max;
  return joint;
}

PhysicsJointDistance* PhysicsJointDistance::construct(PhysicsBody* a, PhysicsBody* b, const Vec2& anchor1,
                                                      const Vec2& anchor2) {
  if (!admits(a, b) || !admitsAnchors({anchor1, anchor2})) return nullptr;
  return make<PhysicsJointDistance>(Kind::DISTANCE, a, b, spanning(a, b, anchor1, anchor2));
}

PhysicsJointSpring* PhysicsJointSpring::construct(PhysicsBody* a, PhysicsBody* b, const Vec2& anchor1,
                                                  const Vec2& anchor2, float stiffness, float damping) {
  if (!admits(a, b) || !admitsAnchors({anchor1, anchor2}) || !admitsSpring(stiffness, damping)) return nullptr;
  Values values = spanning(a, b, anchor1, anchor2);
  values.stiffness = stiffness;
  values.damping = damping;
  return make<PhysicsJointSpring>(Kind::SPRING, a, b, values);
}

PhysicsJointGroove* PhysicsJointGroove::construct(PhysicsBody* a, PhysicsBody* b, const Vec2& grooveA,
                                                  const Vec2& grooveB, const Vec2& anchor2) {
  if (!admits(a, b) || !admitsAnchors({grooveA, grooveB, anchor2})) return nullptr;
  return make<PhysicsJointGroove>(Kind::GROOVE, a, b, {.anchor1 = grooveA, .anchor2 = anchor2, .grooveEnd = grooveB});
}

// ---- Joints of angles ----

PhysicsJointRotarySpring* PhysicsJointRotarySpring::construct(PhysicsBody* a, PhysicsBody* b, float stiffness,
                                                              float damping) {
  if (!admits(a, b) || !admitsSpring(stiffness, damping)) return nullptr;
  const auto angle = float(angleOf(a) - angleOf(b));
  return make<PhysicsJointRotarySpring>(Kind::ROTARY_SPRING, a, b,
                                        {.stiffness = stiffness, .damping = damping, .angle = angle});
}

PhysicsJointRotaryLimit* PhysicsJointRotaryLimit::construct(PhysicsBody* a, PhysicsBody* b, float min, float max) {
  if (!admits(a, b) || !gate::admits("a limit", gate::NUMBER, Vec2(min, max))) return nullptr;
  return make<PhysicsJointRotaryLimit>(Kind::ROTARY_LIMIT, a, b, {.min = min, .max = max});
}

PhysicsJointRatchet* PhysicsJointRatchet::construct(PhysicsBody* a, PhysicsBody* b, float phase, float ratchet) {
  if (!admits(a, b) || !gate::admits("an angle", gate::PLACE, Vec2(phase, ratchet))) return nullptr;
  const auto angle = float(angleOf(b) - angleOf(a));
  return make<PhysicsJointRatchet>(Kind::RATCHET, a, b, {.angle = angle, .phase = phase, .ratio = ratchet});
}

PhysicsJointGear* PhysicsJointGear::construct(PhysicsBody* a, PhysicsBody* b, float phase, float ratio) {
  if (!admits(a, b) || !gate::admits("an angle", gate::PLACE, phase) || !gate::admits("a ratio", gate::PLACE, ratio))
    return nullptr;
  return make<PhysicsJointGear>(Kind::GEAR, a, b, {.phase = phase, .ratio = ratio});
}

PhysicsJointMotor* PhysicsJointMotor::construct(PhysicsBody* a, PhysicsBody* b, float rate) {
  if (!admits(a, b) || !gate::admits("a rate", gate::PLACE, rate)) return nullptr;
  return make<PhysicsJointMotor>(Kind::MOTOR, a, b, {.rate = rate});
}

}  // namespace engine
