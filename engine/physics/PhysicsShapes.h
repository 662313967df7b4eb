// The kinds of shapes. Circles, boxes and polygons are solid and have a mass. Edges are lines with a border on both
// sides and an infinite mass, for scenery. A creator answers null, with a line in the log, for what it refuses.
#pragma once
#include "engine/foundation/math/Geometry.h"
#include "engine/physics/PhysicsShape.h"

namespace engine {

class PhysicsShapeCircle : public PhysicsShape {
 public:
  static PhysicsShapeCircle* create(float radius, const PhysicsShapeMaterial& material = DEFAULT_MATERIAL,
                                    const Vec2& offset = {});
  static float calculateArea(float radius);
  static float calculateMoment(float mass, float radius, const Vec2& offset = {});

  float getRadius() const { return getOutline().radius; }
};

class PhysicsShapePolygon : public PhysicsShape {
 public:
  static constexpr int MOST_POINTS = 10000;  // the library keeps them on the stack

  // Convex, in either winding.
  static PhysicsShapePolygon* create(const std::vector<Vec2>& points,
                                     const PhysicsShapeMaterial& material = DEFAULT_MATERIAL, const Vec2& offset = {});
  static float calculateArea(const std::vector<Vec2>& points);
  static float calculateMoment(float mass, const std::vector<Vec2>& points, const Vec2& offset = {});

  Vec2 getPoint(int index) const { return getPoints().at(std::size_t(index)); }  // from 0; an error beyond them
  std::vector<Vec2> getPoints() const { return getOutline().points; }
  int getPointsCount() const { return getFirstPointsCount(); }
};

class PhysicsShapeBox : public PhysicsShapePolygon {
 public:
  static PhysicsShapeBox* create(const Size& size, const PhysicsShapeMaterial& material = DEFAULT_MATERIAL,
                                 const Vec2& offset = {});

  Size getSize() const;
};

class PhysicsShapeEdgeSegment : public PhysicsShape {
 public:
  static PhysicsShapeEdgeSegment* create(const Vec2& a, const Vec2& b,
                                         const PhysicsShapeMaterial& material = DEFAULT_MATERIAL, float border = 1);

  Vec2 getPointA() const { return getEnd(0); }  // in the scene
  Vec2 getPointB() const { return getEnd(1); }

 private:
  Vec2 getEnd(std::size_t index) const;
};

class PhysicsShapeEdgePolygon : public PhysicsShape {  // closed
 public:
  static PhysicsShapeEdgePolygon* create(const std::vector<Vec2>& points,
                                         const PhysicsShapeMaterial& material = DEFAULT_MATERIAL, float border = 1);

  std::vector<Vec2> getPoints() const { return getOutline().points; }
  int getPointsCount() const { return getFirstPointsCount(); }
};

class PhysicsShapeEdgeBox : public PhysicsShapeEdgePolygon {
 public:
  static PhysicsShapeEdgeBox* create(const Size& size, const PhysicsShapeMaterial& material = DEFAULT_MATERIAL,
                                     float border = 1, const Vec2& offset = {});
};

class PhysicsShapeEdgeChain : public PhysicsShape {  // open
 public:
  static PhysicsShapeEdgeChain* create(const std::vector<Vec2>& points,
                                       const PhysicsShapeMaterial& material = DEFAULT_MATERIAL, float border = 1);

  std::vector<Vec2> getPoints() const { return getOutline().points; }
  int getPointsCount() const { return getFirstPointsCount(); }
};

}  // namespace engine
