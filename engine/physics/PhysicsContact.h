// The event of two shapes that touch. One object carries a pair from BEGIN to SEPARATE; EventListenerPhysicsContact
// hears it. The two solve records show the pair's material in one step, and last for one callback.
#pragma once
#include <optional>

#include "engine/events/EventCustom.h"
#include "engine/foundation/math/Vec2.h"

struct cpArbiter;

namespace engine {

class PhysicsShape;

struct PhysicsContactData {
  static constexpr int POINT_MAX = 4;
  Vec2 points[POINT_MAX];  // on shape A, in the scene
  int count = 0;
  Vec2 normal;  // from shape A to shape B
};

class PhysicsContact : public EventCustom {
 public:
  enum class EventCode { NONE, BEGIN, PRESOLVE, POSTSOLVE, SEPARATE };
  static constexpr const char* EVENT_NAME = "PhysicsContactEvent";

  static PhysicsContact* construct(PhysicsShape* a, PhysicsShape* b);  // the caller releases it; null without a shape
  ~PhysicsContact() override;

  PhysicsShape* getShapeA() const { return shapeA; }
  PhysicsShape* getShapeB() const { return shapeB; }
  EventCode getEventCode() const { return eventCode; }

  // As of the last begin or pre-solve callback; null while there was none.
  const PhysicsContactData* getContactData() const { return contactData ? &*contactData : nullptr; }
  // As of the callback before that.
  const PhysicsContactData* getPreContactData() const { return preContactData ? &*preContactData : nullptr; }
  void refreshContactData();

 private:
  friend class EventListenerPhysicsContact;
  friend class PhysicsContactPostSolve;
  friend class Space;
  PhysicsContact(PhysicsShape* a, PhysicsShape* b);
  double direction() const;  // -1 in a step in which the library has the shapes the other way round

  RefPtr<PhysicsShape> shapeA, shapeB;
  EventCode eventCode = EventCode::NONE;
  bool result = true;            // the listeners' answer
  cpArbiter* arbiter = nullptr;  // only while the world sends it, and not for SEPARATE
  std::optional<PhysicsContactData> contactData, preContactData;
};

class PhysicsContactPostSolve {
 public:
  explicit PhysicsContactPostSolve(const PhysicsContact& contact);  // expects one that the world is sending
  PhysicsContactPostSolve(const PhysicsContactPostSolve&) = delete;
  ~PhysicsContactPostSolve();

  float getRestitution() const;
  float getFriction() const;
  Vec2 getSurfaceVelocity() const;

 protected:
  cpArbiter* arbiter;
  double direction;
};

// What it sets holds for this step.
class PhysicsContactPreSolve : public PhysicsContactPostSolve {
 public:
  using PhysicsContactPostSolve::PhysicsContactPostSolve;

  void setRestitution(float restitution);
  void setFriction(float friction);
  void setSurfaceVelocity(const Vec2& velocity);  // at which friction makes shape A slide along shape B
  void ignore();                                  // the shapes pass through each other until they separate
};

}  // namespace engine
