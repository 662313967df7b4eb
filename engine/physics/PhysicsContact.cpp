#include "engine/physics/PhysicsContact.h"

#include <algorithm>

#include "engine/foundation/base/ScriptEngineManager.h"
#include "engine/physics/PhysicsShape.h"
#include "engine/physics/gate.h"
#include "engine/physics/space/pieces.h"

namespace engine {

// ---- The event ----

PhysicsContact* PhysicsContact::construct(PhysicsShape* a, PhysicsShape* b) {
  return a && b ? new PhysicsContact(a, b) : nullptr;
}

PhysicsContact::PhysicsContact(PhysicsShape* a, PhysicsShape* b) : EventCustom(EVENT_NAME), shapeA(a), shapeB(b) {}

PhysicsContact::~PhysicsContact() = default;

void PhysicsContact::refreshContactData() {
  if (!arbiter) return;
  preContactData = contactData;
  PhysicsContactData& data = contactData.emplace();
  data.count = std::min(arbiter->count, PhysicsContactData::POINT_MAX);
  for (int i = 0; i < data.count; ++i) {
    const cpContact& touch = arbiter->contacts[i];
    data.points[i] = narrowed(direction() > 0 ? arbiter->body_a->p + touch.r1 : arbiter->body_b->p + touch.r2);
  }
  if (data.count) data.normal = narrowed(arbiter->n * direction());
}

double PhysicsContact::direction() const { return shapeOf(arbiter->a) == shapeA ? 1 : -1; }

// ---- The solve records ----

PhysicsContactPostSolve::PhysicsContactPostSolve(const PhysicsContact& contact)
    : arbiter(contact.arbiter), direction(contact.direction()) {}

PhysicsContactPostSolve::~PhysicsContactPostSolve() {
  if (ScriptEngineProtocol* scripts = ScriptEngineManager::getScriptEngine()) scripts->forgetObject(this);
}

float PhysicsContactPostSolve::getRestitution() const { return float(arbiter->e); }

float PhysicsContactPostSolve::getFriction() const { return float(arbiter->u); }

Vec2 PhysicsContactPostSolve::getSurfaceVelocity() const { return narrowed(arbiter->surface_vr * direction); }

void PhysicsContactPreSolve::setRestitution(float restitution) {
  if (gate::admits("a restitution", gate::FINITE, restitution)) arbiter->e = std::max(restitution, 0.0f);
}

void PhysicsContactPreSolve::setFriction(float friction) {
  if (gate::admits("a friction", gate::FINITE, friction)) arbiter->u = std::max(friction, 0.0f);
}

void PhysicsContactPreSolve::setSurfaceVelocity(const Vec2& velocity) {
  if (gate::admits("a velocity", gate::PLACE, velocity)) arbiter->surface_vr = widened(velocity) * direction;
}

void PhysicsContactPreSolve::ignore() { cpArbiterIgnore(arbiter); }

}  // namespace engine
