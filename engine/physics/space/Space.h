// The library's space of one PhysicsWorld. The library forbids changes while it steps or calls back, so nobody changes
// the space directly: a body or joint that has changed waits, and settle() makes the space agree with what it is then.
// Whoever calls settle() or step() holds the scene: both run the game's handlers.
#pragma once
#include <memory>
#include <unordered_map>
#include <vector>

#include "engine/foundation/base/RefPtr.h"
#include "engine/foundation/base/Vector.h"
#include "engine/physics/PhysicsContact.h"
#include "engine/physics/space/StoredImpulses.h"

namespace engine {

class PhysicsBody;
class PhysicsWorld;
struct SpaceJoint;

class Space {
 public:
  explicit Space(PhysicsWorld& world);
  ~Space();  // sends no events; expects that all joints have left the world
  cpSpace* get() const { return raw; }

  // ---- Changes ----
  void wait(PhysicsBody* body);  // for its shapes too
  void wait(const std::shared_ptr<SpaceJoint>& joint);
  void settle();  // nothing while locked: whoever locked it settles afterwards
  bool isLocked() const { return locked; }

  // ---- Stepping: a frame has one or more steps ----
  int stepsFor(float seconds, int least);      // more, where a body would go deep into another one in a single step
  void beginFrame(double step, double usual);  // their length, and what it would be without stepsFor()
  void step(float seconds);
  void beginSolving();  // within the step, when all contacts are found and none is solved
  void endSolving();
  void endFrame();
  double getExtraTime() const { return extraTime; }  // seconds of this frame that a solver with few rounds would save

 private:
  void align(PhysicsBody& body);
  void alignShapes(PhysicsBody& body, bool wanted);

  // ---- Contacts: SpaceContacts.cpp ----
  void listen();
  bool begin(cpArbiter* pair);
  void separate(cpArbiter* pair);
  bool send(PhysicsContact& contact, PhysicsContact::EventCode code, cpArbiter* pair);
  void sendSeparations();

  PhysicsWorld& world;
  cpSpace* raw;
  StoredImpulses impulses;
  double solvingSince = 0, extraTime = 0;
  bool locked = false;
  bool stepping = false;
  struct Waiting {
    Vector<PhysicsBody*> bodies;
    std::vector<std::shared_ptr<SpaceJoint>> joints;
  } waiting, taken;                // the second only within settle; a field to keep its room
  std::vector<cpShape*> unplaced;  // the same
  std::unordered_map<cpArbiter*, RefPtr<PhysicsContact>> contacts;  // of the pairs that are reported
  std::vector<RefPtr<PhysicsContact>> separated;                    // by a removal, and not sent yet
};

}  // namespace engine
