// The library's side of a PhysicsBody: where it is and how it moves. The body writes place, speed and force at any
// time; mass, type and shapes are the business of Space. Constraints share it, since they may outlast the body.
#pragma once
#include <optional>
#include <vector>

#include "engine/foundation/base/RefPtr.h"
#include "engine/physics/PhysicsShape.h"
#include "engine/physics/space/library.h"

namespace engine {

class PhysicsBody;
class Space;

struct SpaceBody {
  explicit SpaceBody(PhysicsBody* owner);
  SpaceBody(const SpaceBody&) = delete;
  SpaceBody& operator=(const SpaceBody&) = delete;
  static SpaceBody& of(const cpBody* raw) { return *static_cast<SpaceBody*>(raw->userData); }

  void place(cpVect position, double angle);
  cpVect getPull(cpVect gravity) const;  // the speed that it gains in a second
  void stop();
  void checkSpeed();  // stops one that is beyond all bounds
  void setMass(double mass, double moment);
  bool isStatic() const { return raw.sleeping.idleTime == INFINITY; }

  cpBody raw;
  PhysicsBody* owner;  // null once it has ended, which it does not while it is in a space
  double speedLimit = INFINITY, turnLimit = INFINITY;
  cpVect lent = cpvzero;  // the part of the velocity that Space adds for one frame: see beginFrame
  bool falls = true;
  bool resting = false;
  bool ranAway = false;  // and that was logged

  // ---- Driven by the game: DrivenBody.cpp ----
  void drive(cpVect velocity);
  void heedContacts();                        // before a step
  void dropHiddenContacts();                  // before the solver sees them
  bool driven = false;                        // in this frame, which may have several steps
  std::optional<cpVect> velocityBeforeDrive;  // as the solver left it; none unless the game has set another since
  cpVect blocked = cpvzero;  // the part of the velocity that leads into what it touches, and does not move it

  // ---- For Space ----
  struct Placed {
    RefPtr<PhysicsShape> shape;
    std::vector<cpShape*> pieces;  // owned
    Vec2 scale;                    // that the pieces have
  };
  std::vector<Placed> placed;
  Space* waitsIn = nullptr;
  bool moved = false;  // by a setter: the space looks for its shapes where they were
};

}  // namespace engine
