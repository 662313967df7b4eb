// The library's side of a PhysicsJoint while that is in a world. Its constraints exist only while they are in the
// space, and they are there only while the library can solve them.
#pragma once
#include <memory>

#include "engine/physics/space/library.h"

namespace engine {

class PhysicsJoint;
struct SpaceBody;

struct SpaceJoint {
  explicit SpaceJoint(PhysicsJoint* owner);
  void align(cpSpace* space);  // expects an unlocked space, with the bodies as they should be
  void startAfresh();          // without the impulses that it has stored, from the next step on
  static std::span<double> impulseOf(const cpConstraint* constraint);  // that it stores from step to step

  PhysicsJoint* owner;  // null once it has left the world
  std::shared_ptr<SpaceBody> a, b;
  cpConstraint* constraints[2] = {};  // only a fixed joint has two
  std::span<double> impulses[2];      // theirs
  double rate = 0;                    // of a motor, while it is not near a stop
  bool waits = false;
  bool spent = false;  // starts afresh
};

}  // namespace engine
