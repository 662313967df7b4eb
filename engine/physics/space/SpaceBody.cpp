#include "engine/physics/space/SpaceBody.h"

#include <algorithm>

#include "engine/foundation/base/log.h"
#include "engine/physics/gate.h"
#include "engine/physics/space/Space.h"
#include "engine/physics/space/SpaceJoint.h"

namespace engine {

namespace {

bool isNear(cpVect linear, double angular) {
  return std::abs(linear.x) <= gate::FAR && std::abs(linear.y) <= gate::FAR && std::abs(angular) <= gate::FAR;
}

// Told of each body that touches this one, and of each that shares a joint with it.
template <class Function>
void forEachPartner(const cpBody* raw, const Function& tell) {
  forEachContact(raw,
                 [&](const cpArbiter&, cpVect, const cpShape* shape) { tell(SpaceBody::of(shape->body), nullptr); });
  for (const cpConstraint* tie = raw->constraintList; tie;) {
    const bool first = tie->a == raw;
    tell(SpaceBody::of(first ? tie->b : tie->a), static_cast<SpaceJoint*>(tie->userData));
    tie = first ? tie->next_a : tie->next_b;
  }
}

// Good numbers can blow up, on a spring that is too stiff for the step for example. What its joints have stored would
// then drive it off again, further each time, until it is no number any more: and neither is the speed of the floor.
void holdBack(SpaceBody& body) {
  body.stop();
  forEachPartner(&body.raw, [](SpaceBody& partner, SpaceJoint* joint) {
    if (joint) joint->startAfresh();
    if (!partner.raw.space || partner.isStatic()) partner.stop();
  });
  if (!std::exchange(body.ranAway, true)) log("Physics: a body that ran away was stopped");
}

bool isDisturbed(const cpBody* raw) {
  bool disturbed = false;
  forEachPartner(raw, [&](const SpaceBody& partner, const SpaceJoint*) {
    disturbed = disturbed || (partner.raw.space && !partner.isStatic() && !partner.resting);
  });
  return disturbed;
}

// Unlike the library's own it keeps force and torque from step to step, and knows limits.
void updateVelocity(cpBody* raw, cpVect gravity, double, double seconds) {
  const cpSpace* space = raw->space;
  // The first call of a step comes when all contacts are found, and none of them is solved.
  if (raw == space->dynamicBodies->arr[0]) static_cast<Space*>(space->userData)->beginSolving();
  SpaceBody& body = SpaceBody::of(raw);
  if (body.resting && !isDisturbed(raw)) return;
  body.resting = false;
  body.dropHiddenContacts();
  body.velocityBeforeDrive.reset();
  raw->v = cpvclamp(raw->v + body.getPull(gravity) * seconds, body.speedLimit);
  raw->w = cpfclamp(raw->w + raw->t * raw->i_inv * seconds, -body.turnLimit, body.turnLimit);
  body.checkSpeed();
}

void updatePosition(cpBody* raw, double seconds) {
  SpaceBody& body = SpaceBody::of(raw);
  const cpVect allowed = raw->v - std::exchange(body.blocked, cpvzero);
  if (body.resting) return body.stop();
  const cpVect position = raw->p + (allowed + raw->v_bias) * seconds;
  const double angle = raw->a + (raw->w + raw->w_bias) * seconds;
  if (!isNear(position, angle)) return holdBack(body);
  body.place(position, angle);
  raw->v_bias = cpvzero;
  raw->w_bias = 0;
}

}  // namespace

SpaceBody::SpaceBody(PhysicsBody* owner) : raw(), owner(owner) {
  cpBodyInit(&raw, 1, 1);
  raw.userData = this;
  raw.velocity_func = updateVelocity;
  raw.position_func = updatePosition;
  setMass(INFINITY, INFINITY);
}

void SpaceBody::place(cpVect position, double angle) {
  const cpVect turn = angle == raw.a ? cpv(raw.transform.a, raw.transform.b) : cpvforangle(angle);
  raw.p = position;
  raw.a = angle;
  raw.transform = {turn.x, turn.y, -turn.y, turn.x, position.x, position.y};
}

cpVect SpaceBody::getPull(cpVect gravity) const { return raw.f * raw.m_inv + (falls ? gravity : cpvzero); }

void SpaceBody::stop() {
  raw.v = raw.v_bias = cpvzero;
  raw.w = raw.w_bias = 0;
  lent = cpvzero;
  velocityBeforeDrive.reset();
}

void SpaceBody::checkSpeed() {
  if (!isNear(raw.v, raw.w)) holdBack(*this);
}

void SpaceBody::setMass(double mass, double moment) {
  raw.m = mass;
  raw.m_inv = 1 / mass;
  raw.i = moment;
  raw.i_inv = 1 / moment;
}

}  // namespace engine
