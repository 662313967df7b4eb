// Ties two bodies together; PhysicsJoints.h has the kinds. Construct one and hand it to PhysicsWorld::addJoint.
// Joints are not counted. One ends with destroy, with its world, and when either body ends or is removed from a world.
// So a game keeps a WeakPtr to it, which is null from then on.
// A joint that cannot be solved, such as one between two static bodies, does nothing until that changes.
#pragma once
#include <list>
#include <memory>

#include "engine/foundation/base/RefPtr.h"
#include "engine/foundation/math/Vec2.h"
#include "engine/physics/gate.h"

namespace engine {

class PhysicsBody;
class PhysicsWorld;
struct SpaceJoint;

class PhysicsJoint : public Watchable {
 public:
  enum class Kind { FIXED, PIN, LIMIT, DISTANCE, SPRING, GROOVE, ROTARY_SPRING, ROTARY_LIMIT, RATCHET, GEAR, MOTOR };
  struct Values {                     // each kind reads some of them
    Vec2 anchor1 = {}, anchor2 = {};  // on body A and on body B; a groove starts at the first
    Vec2 grooveEnd = {};
    float min = 0, max = 0;
    float length = 0, stiffness = 0, damping = 0;
    float angle = 0, phase = 0;
    float ratio = 1;  // of a ratchet the angle between its teeth
    float rate = 0;
  };

  PhysicsJoint(const PhysicsJoint&) = delete;
  PhysicsJoint& operator=(const PhysicsJoint&) = delete;
  static void destroy(PhysicsJoint* joint);  // null is ignored

  Kind getKind() const { return kind; }
  const Values& getValues() const { return values; }
  PhysicsBody* getBodyA() const { return bodyA; }
  PhysicsBody* getBodyB() const { return bodyB; }
  PhysicsWorld* getWorld() const { return world; }
  void removeFormWorld();  // takes it out of its world without ending it
  int getTag() const { return tag; }
  void setTag(int value) { tag = value; }

  bool isEnabled() const { return enabled; }
  void setEnable(bool enable);
  bool isCollisionEnabled() const { return collisionEnabled; }
  void setCollisionEnable(bool enable) { collisionEnabled = enable; }  // between its bodies, while it is in a world
  float getMaxForce() const { return maxForce; }
  void setMaxForce(float force) { set(maxForce, force, "a maximum force", gate::LIMIT); }

 protected:
  PhysicsJoint() = default;
  virtual ~PhysicsJoint();
  static bool admits(const PhysicsBody* a, const PhysicsBody* b);
  static double angleOf(const PhysicsBody* body);                              // counter-clockwise, in radians
  void init(Kind kind, PhysicsBody* a, PhysicsBody* b, const Values& values);  // expects bodies that it admits
  template <class T>
  static T* make(Kind kind, PhysicsBody* a, PhysicsBody* b, const Values& values) {
    T* joint = new T;
    joint->init(kind, a, b, values);
    return joint;
  }
  template <class T>
  void set(T& field, const T& value, const char* what, gate::Range range) {
    if (!gate::admits(what, range, value)) return;
    field = value;
    stir();
  }

  Values values;

 private:
  friend class PhysicsBody;
  friend class PhysicsWorld;
  friend class Space;
  friend struct SpaceJoint;
  void changed();  // the space hears of it before its next step
  void stir();     // the same, and the bodies wake

  Kind kind = Kind::FIXED;
  PhysicsBody *bodyA = nullptr, *bodyB = nullptr;
  PhysicsWorld* world = nullptr;
  std::list<PhysicsJoint*>::iterator place;  // in the world's list
  std::shared_ptr<SpaceJoint> part;          // while it is in a world
  bool enabled = true, collisionEnabled = true;
  float maxForce = INFINITY;
  int tag = 0;
};

}  // namespace engine
