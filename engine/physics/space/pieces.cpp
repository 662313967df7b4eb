#include "engine/physics/space/pieces.h"

#include <chipmunk/chipmunk_unsafe.h>

#include <algorithm>

#include "engine/physics/PhysicsShape.h"

namespace engine {

std::vector<cpShape*> newPieces(PhysicsShape& shape, cpBody* body) {
  const PhysicsShape::Outline outline = shape.getOutline();
  const std::vector<cpVect> points = widened(outline.points);
  std::vector<cpShape*> pieces;
  if (shape.isEdge())
    for (std::size_t i = 0; i < shape.getSegmentCount(); ++i)
      pieces.push_back(cpSegmentShapeNew(body, points[i], points[(i + 1) % points.size()], outline.radius));
  else if (shape.getType() == PhysicsShape::Type::CIRCLE)
    pieces.push_back(cpCircleShapeNew(body, outline.radius, points[0]));
  else
    pieces.push_back(cpPolyShapeNew(body, int(points.size()), points.data(), cpTransformIdentity, 0));
  for (cpShape* piece : pieces) piece->userData = &shape;
  dressPieces(shape, pieces);
  return pieces;
}

void reshapePieces(const PhysicsShape& shape, std::span<cpShape* const> pieces) {
  const PhysicsShape::Outline outline = shape.getOutline();
  std::vector<cpVect> points = widened(outline.points);
  if (shape.isEdge()) {
    for (std::size_t i = 0; i < pieces.size(); ++i)
      cpSegmentShapeSetEndpoints(pieces[i], points[i], points[(i + 1) % points.size()]);
  } else if (shape.getType() == PhysicsShape::Type::CIRCLE) {
    cpCircleShapeSetRadius(pieces[0], outline.radius);
    cpCircleShapeSetOffset(pieces[0], points[0]);
  } else {
    cpPolyShapeSetVerts(pieces[0], int(points.size()), points.data(), cpTransformIdentity);
  }
}

void dressPieces(const PhysicsShape& shape, std::span<cpShape* const> pieces) {
  for (cpShape* piece : pieces) {
    piece->e = std::max(shape.getRestitution(), 0.0f);
    piece->u = std::max(shape.getFriction(), 0.0f);
    piece->filter.group = cpGroup(std::min(shape.getGroup(), 0));  // the library's groups only keep shapes apart
  }
}

int cornersOf(const cpShape* piece) {
  const PhysicsShape& shape = *shapeOf(piece);
  return shape.isEdge() || shape.getType() == PhysicsShape::Type::CIRCLE ? 3 : cpPolyShapeGetCount(piece);
}

}  // namespace engine
