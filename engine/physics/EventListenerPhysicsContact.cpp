#include "engine/physics/EventListenerPhysicsContact.h"

#include "engine/foundation/base/make.h"
#include "engine/physics/PhysicsBody.h"
#include "engine/physics/PhysicsContact.h"

namespace engine {

namespace {

// In either order. One that has ended matches nothing.
template <class T>
bool isPair(T* a, T* b, const WeakPtr<T>& one, const WeakPtr<T>& other) {
  return a && b && ((a == one && b == other) || (a == other && b == one));
}

}  // namespace

// ---- All pairs ----

EventListenerPhysicsContact* EventListenerPhysicsContact::create() { return make<EventListenerPhysicsContact>(); }

bool EventListenerPhysicsContact::init() {
  return EventListenerCustom::init(PhysicsContact::EVENT_NAME, [this](EventCustom* event) { handleEvent(event); });
}

bool EventListenerPhysicsContact::checkAvailable() const {
  return onContactBegin || onContactPreSolve || onContactPostSolve || onContactSeparate;
}

bool EventListenerPhysicsContact::hitTest(PhysicsShape*, PhysicsShape*) const { return true; }

EventListenerPhysicsContact* EventListenerPhysicsContact::withCallbacks(EventListenerPhysicsContact* copy) const {
  copy->onContactBegin = onContactBegin;
  copy->onContactPreSolve = onContactPreSolve;
  copy->onContactPostSolve = onContactPostSolve;
  copy->onContactSeparate = onContactSeparate;
  return copy;
}

void EventListenerPhysicsContact::handleEvent(EventCustom* event) {
  using EventCode = PhysicsContact::EventCode;
  const RefPtr<PhysicsContact> contact = dynamic_cast<PhysicsContact*>(event);
  if (!contact) return;
  contact->result = true;
  const EventCode code = contact->getEventCode();
  if (code != EventCode::SEPARATE && !contact->arbiter) return;  // a game has kept it, and sends it itself
  if (!hitTest(contact->getShapeA(), contact->getShapeB())) return;

  RefPtr<Ref> self(this);
  if (code == EventCode::BEGIN && onContactBegin) {
    contact->refreshContactData();
    contact->result = std::function(onContactBegin)(*contact);
  } else if (code == EventCode::PRESOLVE && onContactPreSolve) {
    PhysicsContactPreSolve solve(*contact);
    contact->refreshContactData();
    contact->result = std::function(onContactPreSolve)(*contact, solve);
  } else if (code == EventCode::POSTSOLVE && onContactPostSolve) {
    const auto callback = onContactPostSolve;
    callback(*contact, PhysicsContactPostSolve(*contact));
  } else if (code == EventCode::SEPARATE && onContactSeparate) {
    const auto callback = onContactSeparate;
    callback(*contact);
  }
}

// ---- Two bodies ----

EventListenerPhysicsContactWithBodies* EventListenerPhysicsContactWithBodies::create(PhysicsBody* a, PhysicsBody* b) {
  auto* listener = make<EventListenerPhysicsContactWithBodies>();
  listener->bodyA = a;
  listener->bodyB = b;
  return listener;
}

EventListenerPhysicsContact* EventListenerPhysicsContactWithBodies::clone() const {
  return withCallbacks(create(bodyA, bodyB));
}

bool EventListenerPhysicsContactWithBodies::hitTest(PhysicsShape* a, PhysicsShape* b) const {
  return isPair(a->getBody(), b->getBody(), bodyA, bodyB);
}

// ---- Two shapes ----

EventListenerPhysicsContactWithShapes* EventListenerPhysicsContactWithShapes::create(PhysicsShape* a, PhysicsShape* b) {
  auto* listener = make<EventListenerPhysicsContactWithShapes>();
  listener->shapeA = a;
  listener->shapeB = b;
  return listener;
}

EventListenerPhysicsContact* EventListenerPhysicsContactWithShapes::clone() const {
  return withCallbacks(create(shapeA, shapeB));
}

bool EventListenerPhysicsContactWithShapes::hitTest(PhysicsShape* a, PhysicsShape* b) const {
  return isPair(a, b, shapeA, shapeB);
}

// ---- A group ----

EventListenerPhysicsContactWithGroup* EventListenerPhysicsContactWithGroup::create(int group) {
  auto* listener = make<EventListenerPhysicsContactWithGroup>();
  listener->group = group;
  return listener;
}

EventListenerPhysicsContact* EventListenerPhysicsContactWithGroup::clone() const {
  return withCallbacks(create(group));
}

bool EventListenerPhysicsContactWithGroup::hitTest(PhysicsShape* a, PhysicsShape* b) const {
  return a->getGroup() == group || b->getGroup() == group;
}

}  // namespace engine
