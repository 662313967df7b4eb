// Hears the contacts of all worlds whose scenes use its dispatcher; the kinds below hear only some pairs. A pair is
// reported when each shape's contact-test mask accepts the other's category, which by default none does.
// Every listener answers BEGIN and PRESOLVE, with true where it has nothing to say, and the last one decides.
#pragma once
#include "engine/events/EventListenerCustom.h"

namespace engine {

class PhysicsBody;
class PhysicsContact;
class PhysicsContactPostSolve;
class PhysicsContactPreSolve;
class PhysicsShape;

class EventListenerPhysicsContact : public EventListenerCustom {
 public:
  static EventListenerPhysicsContact* create();
  bool init();
  bool checkAvailable() const override;
  EventListenerPhysicsContact* clone() const override { return withCallbacks(create()); }
  virtual bool hitTest(PhysicsShape* a, PhysicsShape* b) const;  // expects two shapes

  std::function<bool(PhysicsContact&)> onContactBegin;  // false: they pass through each other until they separate
  std::function<bool(PhysicsContact&, PhysicsContactPreSolve&)> onContactPreSolve;  // false: in this step
  std::function<void(PhysicsContact&, const PhysicsContactPostSolve&)> onContactPostSolve;
  std::function<void(PhysicsContact&)> onContactSeparate;

 protected:
  EventListenerPhysicsContact* withCallbacks(EventListenerPhysicsContact* copy) const;

 private:
  void handleEvent(EventCustom* event);
};

class EventListenerPhysicsContactWithBodies : public EventListenerPhysicsContact {
 public:
  static EventListenerPhysicsContactWithBodies* create(PhysicsBody* a, PhysicsBody* b);
  EventListenerPhysicsContact* clone() const override;
  bool hitTest(PhysicsShape* a, PhysicsShape* b) const override;

 private:
  WeakPtr<PhysicsBody> bodyA, bodyB;
};

class EventListenerPhysicsContactWithShapes : public EventListenerPhysicsContact {
 public:
  static EventListenerPhysicsContactWithShapes* create(PhysicsShape* a, PhysicsShape* b);
  EventListenerPhysicsContact* clone() const override;
  bool hitTest(PhysicsShape* a, PhysicsShape* b) const override;

 private:
  WeakPtr<PhysicsShape> shapeA, shapeB;
};

class EventListenerPhysicsContactWithGroup : public EventListenerPhysicsContact {
 public:
  static EventListenerPhysicsContactWithGroup* create(int group);  // of either shape
  EventListenerPhysicsContact* clone() const override;
  bool hitTest(PhysicsShape* a, PhysicsShape* b) const override;

 private:
  int group = 0;
};

}  // namespace engine
