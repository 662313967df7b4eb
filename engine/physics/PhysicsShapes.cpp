#include "engine/physics/PhysicsShapes.h"

#include <algorithm>

#include "engine/foundation/base/log.h"
#include "engine/foundation/base/make.h"
#include "engine/physics/PhysicsBody.h"
#include "engine/physics/gate.h"
#include "engine/physics/space/library.h"

namespace engine {

namespace {

using Outline = PhysicsShape::Outline;

bool admitsSize(const Size& size) { return gate::admits("a size", gate::SIZE, Vec2(size.width, size.height)); }

bool admitsCount(const std::vector<Vec2>& points, float least, float most = INFINITY) {
  return gate::admits("the number of a shape's points", {least, most}, float(points.size()));
}

std::vector<Vec2> shifted(std::vector<Vec2> points, const Vec2& offset) {
  for (Vec2& point : points) point += offset;
  return points;
}

// The library would take the hull and say nothing. A dent of rounding errors is none.
bool admitsAsConvex(const std::vector<Vec2>& points) {
  if (!gate::admits("a point", gate::PLACE, points)) return false;
  std::vector<cpVect> hull = widened(points);
  const int given = int(hull.size());
  const double area = std::abs(cpAreaForPoly(given, hull.data(), 0));
  hull.emplace_back();  // the library reads one behind the last
  const int count = cpConvexHull(given, hull.data(), hull.data(), nullptr, 0);
  double spread = 0;
  for (int i = 0; i < count; ++i) spread = std::max(spread, cpvdistsq(hull[0], hull[std::size_t(i)]));
  if (std::abs(cpAreaForPoly(count, hull.data(), 0) - area) <= 1e-5 * spread) return true;
  log("Physics: a concave polygon is refused");
  return false;
}

}  // namespace

// ---- Solid shapes ----

PhysicsShapeCircle* PhysicsShapeCircle::create(float radius, const PhysicsShapeMaterial& material, const Vec2& offset) {
  return make<PhysicsShapeCircle>(Type::CIRCLE, Outline{{offset}, radius}, material);
}

float PhysicsShapeCircle::calculateArea(float radius) { return float(cpAreaForCircle(0, radius)); }

float PhysicsShapeCircle::calculateMoment(float mass, float radius, const Vec2& offset) {
  return mass == PHYSICS_INFINITY ? mass : float(cpMomentForCircle(mass, 0, radius, widened(offset)));
}

PhysicsShapePolygon* PhysicsShapePolygon::create(const std::vector<Vec2>& points, const PhysicsShapeMaterial& material,
                                                 const Vec2& offset) {
  if (!admitsCount(points, 3, MOST_POINTS) || !admitsAsConvex(points)) return nullptr;
  return make<PhysicsShapePolygon>(Type::POLYGON, Outline{shifted(points, offset)}, material);
}

float PhysicsShapePolygon::calculateArea(const std::vector<Vec2>& points) {
  return float(std::abs(cpAreaForPoly(int(points.size()), widened(points).data(), 0)));
}

float PhysicsShapePolygon::calculateMoment(float mass, const std::vector<Vec2>& points, const Vec2& offset) {
  if (mass == PHYSICS_INFINITY) return mass;
  if (calculateArea(points) == 0) return 0;  // the library divides by it
  const double moment = cpMomentForPoly(mass, int(points.size()), widened(points).data(), widened(offset), 0);
  return std::isfinite(moment) ? float(std::max(moment, 0.0)) : 0;
}

PhysicsShapeBox* PhysicsShapeBox::create(const Size& size, const PhysicsShapeMaterial& material, const Vec2& offset) {
  if (!admitsSize(size)) return nullptr;
  const float x = size.width / 2, y = size.height / 2;
  return make<PhysicsShapeBox>(Type::BOX, Outline{shifted({{-x, -y}, {-x, y}, {x, y}, {x, -y}}, offset)}, material);
}

Size PhysicsShapeBox::getSize() const {
  const std::vector<Vec2> corners = getPoints();
  return {(corners[2] - corners[1]).length(), (corners[1] - corners[0]).length()};
}

// ---- Edges ----

PhysicsShapeEdgeSegment* PhysicsShapeEdgeSegment::create(const Vec2& a, const Vec2& b,
                                                         const PhysicsShapeMaterial& material, float border) {
  return make<PhysicsShapeEdgeSegment>(Type::EDGESEGMENT, Outline{{a, b}, border}, material);
}

Vec2 PhysicsShapeEdgeSegment::getEnd(std::size_t index) const {
  const Vec2 end = getOutline().points[index];
  return getBody() ? getBody()->local2World(end) : end;
}

PhysicsShapeEdgePolygon* PhysicsShapeEdgePolygon::create(const std::vector<Vec2>& points,
                                                         const PhysicsShapeMaterial& material, float border) {
  if (!admitsCount(points, 2)) return nullptr;
  return make<PhysicsShapeEdgePolygon>(Type::EDGEPOLYGON, Outline{points, border}, material);
}

PhysicsShapeEdgeBox* PhysicsShapeEdgeBox::create(const Size& size, const PhysicsShapeMaterial& material, float border,
                                                 const Vec2& offset) {
  if (!admitsSize(size)) return nullptr;
  const float x = size.width / 2, y = size.height / 2;
  const std::vector<Vec2> corners = shifted({{-x, -y}, {x, -y}, {x, y}, {-x, y}}, offset);
  return make<PhysicsShapeEdgeBox>(Type::EDGEBOX, Outline{corners, border}, material);
}

PhysicsShapeEdgeChain* PhysicsShapeEdgeChain::create(const std::vector<Vec2>& points,
                                                     const PhysicsShapeMaterial& material, float border) {
  if (!admitsCount(points, 2)) return nullptr;
  return make<PhysicsShapeEdgeChain>(Type::EDGECHAIN, Outline{points, border}, material);
}

}  // namespace engine
