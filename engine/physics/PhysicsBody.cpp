#include "engine/physics/PhysicsBody.h"

#include <algorithm>

#include "engine/foundation/base/make.h"
#include "engine/foundation/math/angles.h"
#include "engine/physics/PhysicsJoint.h"
#include "engine/physics/PhysicsShapes.h"
#include "engine/physics/gate.h"
#include "engine/physics/space/Space.h"
#include "engine/physics/space/SpaceBody.h"
#include "engine/scene/core/Node.h"

namespace engine {

namespace {

// An infinite sum stays so, whatever is taken from it.
float sum(float total, float more) { return more == -PHYSICS_INFINITY ? total : std::max(total + more, 0.0f); }

}  // namespace

// ---- Creation ----

PhysicsBody* PhysicsBody::create(float mass, float moment) { return make<PhysicsBody>(mass, moment); }

PhysicsBody* PhysicsBody::createCircle(float radius, const Material& material, const Vec2& offset) {
  return createWith(PhysicsShapeCircle::create(radius, material, offset));
}

PhysicsBody* PhysicsBody::createBox(const Size& size, const Material& material, const Vec2& offset) {
  return createWith(PhysicsShapeBox::create(size, material, offset));
}

PhysicsBody* PhysicsBody::createPolygon(const std::vector<Vec2>& points, const Material& material, const Vec2& offset) {
  return createWith(PhysicsShapePolygon::create(points, material, offset));
}

PhysicsBody* PhysicsBody::createEdgeSegment(const Vec2& a, const Vec2& b, const Material& material, float border) {
  return createWith(PhysicsShapeEdgeSegment::create(a, b, material, border));
}

PhysicsBody* PhysicsBody::createEdgeBox(const Size& size, const Material& material, float border, const Vec2& offset) {
  return createWith(PhysicsShapeEdgeBox::create(size, material, border, offset));
}

PhysicsBody* PhysicsBody::createEdgePolygon(const std::vector<Vec2>& points, const Material& material, float border) {
  return createWith(PhysicsShapeEdgePolygon::create(points, material, border));
}

PhysicsBody* PhysicsBody::createEdgeChain(const std::vector<Vec2>& points, const Material& material, float border) {
  return createWith(PhysicsShapeEdgeChain::create(points, material, border));
}

PhysicsBody* PhysicsBody::createWith(PhysicsShape* shape) {
  if (!shape) return nullptr;
  PhysicsBody* body = create();
  body->addShape(shape);
  body->dynamic = !shape->isEdge();
  return body;
}

PhysicsBody::PhysicsBody() : part(std::make_shared<SpaceBody>(this)) {}

PhysicsBody::~PhysicsBody() {
  while (!joints.empty()) PhysicsJoint::destroy(joints.back());
  for (PhysicsShape* shape : shapes) shape->body = nullptr;
  part->owner = nullptr;
}

bool PhysicsBody::init(float firstMass, float firstMoment) {
  if (!gate::admits("a mass", gate::NUMBER, firstMass) || !gate::admits("a moment", gate::NUMBER, firstMoment))
    return false;
  setMass(firstMass);
  setMoment(firstMoment);
  return true;
}

PhysicsBody* PhysicsBody::of(const Node* node) { return dynamic_cast<PhysicsBody*>(node->getPhysicsBody()); }

// ---- Shapes ----

PhysicsShape* PhysicsBody::addShape(PhysicsShape* shape, bool addMassAndMoment) {
  if (!shape) return nullptr;
  const RefPtr<Ref> self(this), kept(shape);
  while (shape->body && shape->body != this) shape->body->removeShape(shape);  // handlers may hand it on
  if (shape->body) return shape;
  shape->body = this;
  shapes.pushBack(shape);
  if (addMassAndMoment) {
    addMass(shape->getMass());
    addMoment(shape->getMoment());
  }
  if (shape->awaitsScale()) awaitScale();
  changed();
  return shape;
}

void PhysicsBody::removeShape(PhysicsShape* shape, bool reduceMassAndMoment) {
  if (!shape || shape->body != this) return;
  const RefPtr<Ref> self(this), kept(shape);
  if (reduceMassAndMoment) {
    addMass(-shape->getMass());
    addMoment(-shape->getMoment());
  }
  shapes.eraseObject(shape);
  shape->body = nullptr;
  shape->placed = false;
  changed();
  if (!world) return;
  shape->leftBody = this;
  world->settle();
  shape->leftBody = nullptr;
}

void PhysicsBody::removeAllShapes(bool reduceMassAndMoment) {
  const RefPtr<Ref> self(this);
  for (PhysicsShape* shape : Vector(shapes)) removeShape(shape, reduceMassAndMoment);
}

PhysicsShape* PhysicsBody::getShape(int wanted) const {
  const auto found = std::ranges::find(shapes, wanted, &PhysicsShape::getTag);
  return found == shapes.end() ? nullptr : *found;
}

// ---- Mass and moment ----

void PhysicsBody::addMass(float more) {
  if (!gate::admits("a mass", gate::NUMBER, more)) return;
  mass = sum(mass, more);
  changed();
}

void PhysicsBody::addMoment(float more) {
  if (!gate::admits("a moment", gate::NUMBER, more)) return;
  moment = sum(moment, more);
  changed();
}

void PhysicsBody::setMass(float value) {
  if (!gate::admits("a mass", gate::NUMBER, value) || value <= 0) return;
  mass = value;
  changed();
}

void PhysicsBody::setMoment(float value) {
  if (!gate::admits("a moment", gate::NUMBER, value) || value <= 0) return;
  moment = value;
  changed();
}

// ---- Switches ----

void PhysicsBody::setDynamic(bool value) {
  if (std::exchange(dynamic, value) == value) return;
  if (!dynamic) {
    part->stop();
    resetForces();
  }
  changed();
}

bool PhysicsBody::isGravityEnabled() const { return part->falls; }

void PhysicsBody::setGravityEnable(bool enable) {
  if (std::exchange(part->falls, enable) != enable) part->resting = false;
}

void PhysicsBody::setRotationEnable(bool enable) {
  if (std::exchange(rotationEnabled, enable) != enable) changed();
}

void PhysicsBody::setEnable(bool enable) {
  if (std::exchange(enabled, enable) == enable) return;
  changed();
  if (world && !enabled) world->settle();
}

bool PhysicsBody::isResting() const { return part->resting; }

void PhysicsBody::setResting(bool resting) {
  part->resting = resting && dynamic;
  if (part->resting) part->stop();
}

void PhysicsBody::setLinearDamping(float perSecond) {
  if (gate::admits("a damping", gate::FINITE, perSecond)) linearDamping = perSecond;
}

void PhysicsBody::setAngularDamping(float perSecond) {
  if (gate::admits("a damping", gate::FINITE, perSecond)) angularDamping = perSecond;
}

void PhysicsBody::removeFromWorld() {
  if (world) world->removeBody(this);
}

// ---- Forces and motion ----

void PhysicsBody::applyForce(const Vec2& force, const Vec2& offset) {
  if (!gate::admits("a force", gate::FINITE, force) || !gate::admits("an offset", gate::PLACE, offset)) return;
  if (getEffectiveMass() == INFINITY) return;
  part->raw.f = part->raw.f + widened(force);
  part->raw.t += cpvcross(widened(offset), widened(force));
  part->resting = false;
}

void PhysicsBody::resetForces() {
  part->raw.f = cpvzero;
  part->raw.t = 0;
  part->resting = false;
}

void PhysicsBody::applyImpulse(const Vec2& impulse, const Vec2& offset) {
  if (!gate::admits("an impulse", gate::FINITE, impulse) || !gate::admits("an offset", gate::PLACE, offset)) return;
  const cpVect velocity = part->raw.v + widened(impulse) * (1 / getEffectiveMass());
  const double turning = part->raw.w + cpvcross(widened(offset), widened(impulse)) / getEffectiveMoment();
  if (!gate::admits("a velocity", gate::PLACE, narrowed(velocity)) ||
      !gate::admits("an angular velocity", gate::PLACE, float(turning)))
    return;
  part->drive(velocity);
  part->raw.w = turning;
  part->resting = false;
}

void PhysicsBody::applyTorque(float torque) {
  if (!gate::admits("a torque", gate::FINITE, torque)) return;
  part->raw.t = torque;
  part->resting = false;
}

Vec2 PhysicsBody::getVelocity() const { return narrowed(part->raw.v); }

void PhysicsBody::setVelocity(const Vec2& velocity) {
  if (!gate::admits("a velocity", gate::PLACE, velocity) || !dynamic) return;
  part->drive(widened(velocity));
  part->resting = false;
}

float PhysicsBody::getAngularVelocity() const { return float(part->raw.w); }

void PhysicsBody::setAngularVelocity(float velocity) {
  if (!gate::admits("an angular velocity", gate::PLACE, velocity) || !dynamic) return;
  part->raw.w = velocity;
  part->resting = false;
}

Vec2 PhysicsBody::getVelocityAtLocalPoint(const Vec2& point) const {
  return narrowed(cpBodyGetVelocityAtLocalPoint(&part->raw, widened(point)));
}

Vec2 PhysicsBody::getVelocityAtWorldPoint(const Vec2& point) const {
  return narrowed(cpBodyGetVelocityAtWorldPoint(&part->raw, widened(point)));
}

float PhysicsBody::getVelocityLimit() const { return float(part->speedLimit); }

void PhysicsBody::setVelocityLimit(float limit) {
  if (!gate::admits("a limit", gate::LIMIT, limit)) return;
  part->speedLimit = limit;
  part->resting = false;
}

float PhysicsBody::getAngularVelocityLimit() const { return float(part->turnLimit); }

void PhysicsBody::setAngularVelocityLimit(float limit) {
  if (!gate::admits("a limit", gate::LIMIT, limit)) return;
  part->turnLimit = limit;
  part->resting = false;
}

// ---- Place ----

Vec2 PhysicsBody::world2Local(const Vec2& point) const {
  return narrowed(cpBodyWorldToLocal(&part->raw, widened(point)));
}

Vec2 PhysicsBody::local2World(const Vec2& point) const {
  return narrowed(cpBodyLocalToWorld(&part->raw, widened(point)));
}

Vec2 PhysicsBody::getPosition() const { return narrowed(part->raw.p - widened(positionOffset)); }

void PhysicsBody::setPosition(const Vec2& position) {
  if (position == getPosition()) return;  // its node tells it also when only something else has changed
  if (!gate::admits("a position", gate::PLACE, position + positionOffset)) return;
  part->place(widened(position) + widened(positionOffset), part->raw.a);
  moved();
}

float PhysicsBody::getRotation() const { return float(-part->raw.a * 57.29577951308232 - rotationOffset); }

void PhysicsBody::setRotation(float degrees) {
  if (!gate::admits("a rotation", gate::PLACE, degrees)) return;
  part->place(part->raw.p, -(double(degrees) + rotationOffset) * radiansPerDegree);
  moved();
}

void PhysicsBody::setPositionOffset(const Vec2& offset) {
  const Vec2 position = getPosition();
  if (offset.equals(positionOffset) || !gate::admits("a position", gate::PLACE, position + offset)) return;
  positionOffset = offset;
  setPosition(position);
}

void PhysicsBody::setRotationOffset(float degrees) {
  if (!gate::admits("a rotation", gate::PLACE, degrees) || std::abs(degrees - rotationOffset) <= 0.5f) return;
  const float rotation = getRotation();
  rotationOffset = degrees;
  setRotation(rotation);
}

void PhysicsBody::setScale(float x, float y) {
  if (!gate::admits("a scale", gate::PLACE, Vec2(x, y))) return;
  for (PhysicsShape* shape : shapes) shape->setScale(x, y);
}

void PhysicsBody::setScaleX(float x) {
  for (PhysicsShape* shape : shapes) shape->setScaleX(x);
}

void PhysicsBody::setScaleY(float y) {
  for (PhysicsShape* shape : shapes) shape->setScaleY(y);
}

// ---- Partners ----

void PhysicsBody::setCategoryBitmask(int mask) {
  for (PhysicsShape* shape : shapes) shape->setCategoryBitmask(mask);
}

void PhysicsBody::setCollisionBitmask(int mask) {
  for (PhysicsShape* shape : shapes) shape->setCollisionBitmask(mask);
}

void PhysicsBody::setContactTestBitmask(int mask) {
  for (PhysicsShape* shape : shapes) shape->setContactTestBitmask(mask);
}

void PhysicsBody::setGroup(int group) {
  for (PhysicsShape* shape : shapes) shape->setGroup(group);
}

// ---- With the world ----

void PhysicsBody::changed() {
  if (world) return world->space->wait(this);
  for (PhysicsJoint* joint : joints) joint->changed();
}

void PhysicsBody::moved() {
  part->moved = true;
  part->resting = false;
  changed();
}

void PhysicsBody::awaitScale() {
  part->resting = false;
  if (world && !std::exchange(awaitsScale, true)) world->rescaled.emplace_back(this);
}

// Only for the bodies that a step can move.
void PhysicsBody::update(float delta) {
  if (!node || !world) return;
  node->followPhysicsBody(world->getScene());
  if (linearDamping != 0) part->raw.v = part->raw.v * std::clamp(1 - delta * linearDamping, 0.0f, 1.0f);
  if (angularDamping != 0) part->raw.w *= std::clamp(1 - delta * angularDamping, 0.0f, 1.0f);
}

}  // namespace engine
