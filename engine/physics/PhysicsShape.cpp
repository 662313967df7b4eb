#include "engine/physics/PhysicsShape.h"

#include <algorithm>

#include "engine/physics/PhysicsBody.h"
#include "engine/physics/PhysicsShapes.h"
#include "engine/physics/gate.h"
#include "engine/physics/space/pieces.h"

namespace engine {

namespace {

bool admits(const PhysicsShapeMaterial& material) {
  return gate::admits("a density", gate::NUMBER, material.density) &&
         gate::admits("a restitution", gate::FINITE, material.restitution) &&
         gate::admits("a friction", gate::FINITE, material.friction);
}

}  // namespace

bool PhysicsShape::init(Type kind, Outline outline, const PhysicsShapeMaterial& firstMaterial) {
  if (!gate::admits("a point", gate::PLACE, outline.points) || !gate::admits("a radius", gate::SIZE, outline.radius) ||
      !admits(firstMaterial))
    return false;
  type = kind;
  first = std::move(outline);
  for (const Vec2& point : first.points)
    reach = {std::max(reach.x, std::abs(point.x)), std::max(reach.y, std::abs(point.y))};
  if (type == Type::CIRCLE) {
    reach = {std::max(reach.x, first.radius), std::max(reach.y, first.radius)};
    area = PhysicsShapeCircle::calculateArea(first.radius);
  } else if (!isEdge()) {
    area = PhysicsShapePolygon::calculateArea(first.points);
  }
  setMaterial(firstMaterial);
  if (isEdge()) mass = PHYSICS_INFINITY;
  moment = isEdge() ? PHYSICS_INFINITY : calculateDefaultMoment();
  return true;
}

void PhysicsShape::changed() {
  if (body) body->changed();
}

// ---- Mass and material ----

void PhysicsShape::setMass(float value) {
  if (!gate::admits("a mass", gate::NUMBER, value) || value < 0) return;
  if (body) {
    body->addMass(-mass);
    body->addMass(value);
  }
  mass = value;
}

void PhysicsShape::setMoment(float value) {
  if (!gate::admits("a moment", gate::NUMBER, value) || value < 0) return;
  if (body) {
    body->addMoment(-moment);
    body->addMoment(value);
  }
  moment = value;
}

float PhysicsShape::calculateDefaultMoment() const {
  if (isEdge()) return 0;
  const Outline outline = getOutline();
  return type == Type::CIRCLE ? PhysicsShapeCircle::calculateMoment(mass, outline.radius, outline.points[0])
                              : PhysicsShapePolygon::calculateMoment(mass, outline.points);
}

void PhysicsShape::setDensity(float density) {
  if (!gate::admits("a density", gate::NUMBER, density) || density < 0) return;
  material.density = density;
  if (density == PHYSICS_INFINITY)
    setMass(PHYSICS_INFINITY);
  else if (area > 0)
    setMass(area * density);
}

void PhysicsShape::setRestitution(float restitution) {
  if (!gate::admits("a restitution", gate::FINITE, restitution)) return;
  material.restitution = restitution;
  changed();
}

void PhysicsShape::setFriction(float friction) {
  if (!gate::admits("a friction", gate::FINITE, friction)) return;
  material.friction = friction;
  changed();
}

void PhysicsShape::setMaterial(const PhysicsShapeMaterial& value) {
  if (!admits(value)) return;
  setDensity(value.density);
  setRestitution(value.restitution);
  setFriction(value.friction);
}

void PhysicsShape::setGroup(int value) {
  group = value;
  changed();
}

// ---- Outline ----

PhysicsShape::Outline PhysicsShape::getOutline() const {
  Outline outline = first;
  for (Vec2& point : outline.points) point = {point.x * scale.x, point.y * scale.y};
  if (type == Type::CIRCLE) outline.radius *= scale.x;
  if (!isEdge() && scale.x * scale.y < 0) std::ranges::reverse(outline.points);  // a mirror keeps the winding
  return outline;
}

std::size_t PhysicsShape::getSegmentCount() const {
  if (!isEdge()) return 0;
  return first.points.size() - (type == Type::EDGESEGMENT || type == Type::EDGECHAIN);
}

Vec2 PhysicsShape::getOffset() const {
  return type == Type::CIRCLE || type == Type::BOX || type == Type::EDGEBOX ? getCenter() : Vec2();
}

Vec2 PhysicsShape::getCenter() const { return getPolyonCenter(getOutline().points); }

bool PhysicsShape::containsPoint(const Vec2& point) {
  if (!gate::admits("a point", gate::PLACE, point)) return false;
  const cpVect local = widened(getBody() ? getBody()->world2Local(point) : point);
  bool contains = false;
  // Pieces of its own: those in the space may not know yet that the body has moved.
  for (cpShape* piece : newPieces(*this, nullptr)) {
    cpShapeUpdate(piece, cpTransformIdentity);
    contains = contains || (cornersOf(piece) > 2 && cpShapePointQuery(piece, local, nullptr) < 0);
    cpShapeFree(piece);
  }
  return contains;
}

Vec2 PhysicsShape::getPolyonCenter(const std::vector<Vec2>& points) {
  if (points.empty()) return {};
  std::vector<cpVect> around = widened(points);
  cpVect mean = cpvzero;
  for (const cpVect& point : around) mean = mean + point * (1.0 / double(points.size()));
  double spread = 0;
  for (cpVect& point : around) {
    point = point - mean;
    spread = std::max(spread, cpvlengthsq(point));
  }
  // Points on a line have an area of rounding errors.
  const int count = int(points.size());
  if (std::abs(cpAreaForPoly(count, around.data(), 0)) <= 1e-6 * spread) return narrowed(mean);
  return narrowed(mean + cpCentroidForPoly(count, around.data()));
}

void PhysicsShape::recenterPoints(std::vector<Vec2>& points, const Vec2& center) {
  const Vec2 old = getPolyonCenter(points);
  for (Vec2& point : points) point = point - old + center;
}

// ---- Scale ----

void PhysicsShape::setScale(float x, float y) {
  const Vec2 value = type == Type::CIRCLE ? Vec2(std::abs(x), std::abs(x)) : Vec2(x, y);
  if (value == newScale || !gate::admits("a scaled size", gate::PLACE, Vec2{reach.x * value.x, reach.y * value.y}))
    return;
  newScale = value;
  if (body) body->awaitScale();
}

void PhysicsShape::update() {
  if (std::exchange(scale, newScale) != newScale) changed();
}

}  // namespace engine
