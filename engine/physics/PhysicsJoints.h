// The kinds of joints. Numbered anchors count from the middle of their body; angles are counter-clockwise, in radians.
// `construct` answers null, with a line in the log, for a number that is refused and without two different bodies.
#pragma once
#include "engine/physics/PhysicsJoint.h"

namespace engine {

class PhysicsJointFixed : public PhysicsJoint {
 public:
  // Welds the bodies at a point of the scene. Both nodes are put there first, and the bodies do not collide.
  static PhysicsJointFixed* construct(PhysicsBody* a, PhysicsBody* b, const Vec2& anchor);
};

class PhysicsJointPin : public PhysicsJoint {
 public:
  // The bodies turn freely about a point of the scene.
  static PhysicsJointPin* construct(PhysicsBody* a, PhysicsBody* b, const Vec2& anchor);
};

class PhysicsJointLimit : public PhysicsJoint {
 public:
  // A rope: keeps the distance of the anchors between two lengths, which unless given are 0 and the present one.
  static PhysicsJointLimit* construct(PhysicsBody* a, PhysicsBody* b, const Vec2& anchor1, const Vec2& anchor2);
  static PhysicsJointLimit* construct(PhysicsBody* a, PhysicsBody* b, const Vec2& anchor1, const Vec2& anchor2,
                                      float min, float max);
  Vec2 getAnchr1() const { return values.anchor1; }
  void setAnchr1(const Vec2& value) { set(values.anchor1, value, "an anchor", gate::PLACE); }
  Vec2 getAnchr2() const { return values.anchor2; }
  void setAnchr2(const Vec2& value) { set(values.anchor2, value, "an anchor", gate::PLACE); }
  float getMin() const { return values.min; }
  void setMin(float value) { set(values.min, value, "a limit", gate::LIMIT); }
  float getMax() const { return values.max; }
  void setMax(float value) { set(values.max, value, "a limit", gate::LIMIT); }
};

class PhysicsJointDistance : public PhysicsJoint {
 public:
  // A rod: keeps the anchors as far apart as they are now.
  static PhysicsJointDistance* construct(PhysicsBody* a, PhysicsBody* b, const Vec2& anchor1, const Vec2& anchor2);
  float getDistance() const { return values.length; }
  void setDistance(float value) { set(values.length, value, "a length", gate::PLACE); }
};

class PhysicsJointSpring : public PhysicsJoint {
 public:
  // A spring between the anchors, at rest as long as it is now.
  static PhysicsJointSpring* construct(PhysicsBody* a, PhysicsBody* b, const Vec2& anchor1, const Vec2& anchor2,
                                       float stiffness, float damping);
  Vec2 getAnchr1() const { return values.anchor1; }
  void setAnchr1(const Vec2& value) { set(values.anchor1, value, "an anchor", gate::PLACE); }
  Vec2 getAnchr2() const { return values.anchor2; }
  void setAnchr2(const Vec2& value) { set(values.anchor2, value, "an anchor", gate::PLACE); }
  float getRestLength() const { return values.length; }
  void setRestLength(float value) { set(values.length, value, "a length", gate::PLACE); }
  float getStiffness() const { return values.stiffness; }
  void setStiffness(float value) { set(values.stiffness, value, "a stiffness", gate::FINITE); }
  float getDamping() const { return values.damping; }
  void setDamping(float value) { set(values.damping, value, "a damping", gate::FINITE); }
};

class PhysicsJointGroove : public PhysicsJoint {
 public:
  // The anchor of body B slides along a line on body A.
  static PhysicsJointGroove* construct(PhysicsBody* a, PhysicsBody* b, const Vec2& grooveA, const Vec2& grooveB,
                                       const Vec2& anchor2);
  Vec2 getGrooveA() const { return values.anchor1; }
  void setGrooveA(const Vec2& value) { set(values.anchor1, value, "an anchor", gate::PLACE); }
  Vec2 getGrooveB() const { return values.grooveEnd; }
  void setGrooveB(const Vec2& value) { set(values.grooveEnd, value, "an anchor", gate::PLACE); }
  Vec2 getAnchr2() const { return values.anchor2; }
  void setAnchr2(const Vec2& value) { set(values.anchor2, value, "an anchor", gate::PLACE); }
};

class PhysicsJointRotarySpring : public PhysicsJoint {
 public:
  // Turns the bodies back to the angle that they have to each other now.
  static PhysicsJointRotarySpring* construct(PhysicsBody* a, PhysicsBody* b, float stiffness, float damping);
  float getRestAngle() const { return values.angle; }
  void setRestAngle(float value) { set(values.angle, value, "an angle", gate::PLACE); }
  float getStiffness() const { return values.stiffness; }
  void setStiffness(float value) { set(values.stiffness, value, "a stiffness", gate::FINITE); }
  float getDamping() const { return values.damping; }
  void setDamping(float value) { set(values.damping, value, "a damping", gate::FINITE); }
};

class PhysicsJointRotaryLimit : public PhysicsJoint {
 public:
  // Keeps the angle of body B to body A between two others.
  static PhysicsJointRotaryLimit* construct(PhysicsBody* a, PhysicsBody* b, float min = 0, float max = 0);
  float getMin() const { return values.min; }
  void setMin(float value) { set(values.min, value, "a limit", gate::NUMBER); }
  float getMax() const { return values.max; }
  void setMax(float value) { set(values.max, value, "a limit", gate::NUMBER); }
};

class PhysicsJointRatchet : public PhysicsJoint {
 public:
  // Lets body B turn one way only, from tooth to tooth.
  static PhysicsJointRatchet* construct(PhysicsBody* a, PhysicsBody* b, float phase, float ratchet);
  float getAngle() const { return values.angle; }
  void setAngle(float value) { set(values.angle, value, "an angle", gate::PLACE); }
  float getPhase() const { return values.phase; }
  void setPhase(float value) { set(values.phase, value, "an angle", gate::PLACE); }
  float getRatchet() const { return values.ratio; }
  void setRatchet(float value) { set(values.ratio, value, "an angle", gate::PLACE); }
};

class PhysicsJointGear : public PhysicsJoint {
 public:
  // Body A turns `ratio` times as fast as body B.
  static PhysicsJointGear* construct(PhysicsBody* a, PhysicsBody* b, float phase, float ratio);
  float getPhase() const { return values.phase; }
  void setPhase(float value) { set(values.phase, value, "an angle", gate::PLACE); }
  float getRatio() const { return values.ratio; }
  void setRatio(float value) { set(values.ratio, value, "a ratio", gate::PLACE); }
};

class PhysicsJointMotor : public PhysicsJoint {
 public:
  // Turns body A counter-clockwise against body B, by so many radians a second.
  static PhysicsJointMotor* construct(PhysicsBody* a, PhysicsBody* b, float rate);
  float getRate() const { return values.rate; }
  void setRate(float value) { set(values.rate, value, "a rate", gate::PLACE); }
};

}  // namespace engine
