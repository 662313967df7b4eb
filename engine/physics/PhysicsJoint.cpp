#include "engine/physics/PhysicsJoint.h"

#include "engine/foundation/base/ScriptEngineManager.h"
#include "engine/foundation/base/log.h"
#include "engine/physics/PhysicsBody.h"
#include "engine/physics/space/Space.h"
#include "engine/physics/space/SpaceBody.h"

namespace engine {

bool PhysicsJoint::admits(const PhysicsBody* a, const PhysicsBody* b) {
  if (a && b && a != b) return true;
  log("Physics: a joint without two bodies is refused");
  return false;
}

double PhysicsJoint::angleOf(const PhysicsBody* body) { return body->part->raw.a; }

void PhysicsJoint::init(Kind ownKind, PhysicsBody* a, PhysicsBody* b, const Values& firstValues) {
  kind = ownKind;
  values = firstValues;
  bodyA = a;
  bodyB = b;
  for (PhysicsBody* body : {a, b}) body->joints.push_back(this);
}

void PhysicsJoint::destroy(PhysicsJoint* joint) { delete joint; }

PhysicsJoint::~PhysicsJoint() {
  dropHandle();
  removeFormWorld();
  for (PhysicsBody* body : {bodyA, bodyB}) std::erase(body->joints, this);
  if (ScriptEngineProtocol* scripts = ScriptEngineManager::getScriptEngine()) scripts->forgetObject(this);
}

void PhysicsJoint::removeFormWorld() {
  if (world) world->removeJoint(this, false);
}

void PhysicsJoint::setEnable(bool enable) {
  if (std::exchange(enabled, enable) != enable) stir();
}

void PhysicsJoint::changed() {
  if (world) world->space->wait(part);
}

void PhysicsJoint::stir() {
  for (PhysicsBody* body : {bodyA, bodyB}) body->setResting(false);
  changed();
}

}  // namespace engine
