#include "engine/physics/PhysicsDebugDraw.h"

#include "engine/foundation/math/angles.h"
#include "engine/physics/PhysicsBody.h"
#include "engine/physics/PhysicsJoint.h"
#include "engine/scene/core/Scene.h"
#include "engine/scene/draw/DrawNode.h"

namespace engine {

namespace {

const Color4F fillColor(1, 0, 0, 0.3f), outlineColor(1, 0, 0, 1);
const Color4F jointLineColor(0, 0, 1, 1), jointPointColor(0, 1, 0, 1);
constexpr int circleCorners = 12;

}  // namespace

PhysicsDebugDraw::PhysicsDebugDraw(const PhysicsWorld& world) : scene(world.getScene()), drawNode(DrawNode::create()) {}

PhysicsDebugDraw::~PhysicsDebugDraw() {
  if (scene) drawNode->removeFromParent();  // one that ends takes it along
}

void PhysicsDebugDraw::show() {
  if (!drawNode->getParent()) scene->addChild(drawNode);
}

void PhysicsDebugDraw::begin() { drawNode->clear(); }

void PhysicsDebugDraw::drawShape(const PhysicsShape& shape) {
  const PhysicsBody& body = *shape.getBody();
  auto [points, radius] = shape.getOutline();
  if (shape.getType() == PhysicsShape::Type::CIRCLE) {
    const Vec2 center = body.local2World({}) + points[0];
    points.clear();
    for (int i = 0; i < circleCorners; ++i) {
      const float angle = 2 * pi * float(i) / circleCorners;
      points.push_back(center + Vec2(std::cos(angle), std::sin(angle)) * radius);
    }
  } else {
    for (Vec2& point : points) point = body.local2World(point);
  }
  if (!shape.isEdge()) drawNode->drawPolygon(points.data(), int(points.size()), fillColor, 1, outlineColor);
  for (std::size_t i = 0; i < shape.getSegmentCount(); ++i)
    drawNode->drawSegment(points[i], points[(i + 1) % points.size()], radius ? radius : 1, outlineColor);
}

void PhysicsDebugDraw::drawJoint(const PhysicsJoint& joint) {
  using Kind = PhysicsJoint::Kind;
  const Kind kind = joint.getKind();
  if (kind >= Kind::ROTARY_SPRING) return;
  const PhysicsJoint::Values& values = joint.getValues();
  const Vec2 first = joint.getBodyA()->local2World(values.anchor1);
  const Vec2 second = joint.getBodyB()->local2World(values.anchor2);
  if (kind == Kind::GROOVE) {
    drawNode->drawSegment(first, joint.getBodyA()->local2World(values.grooveEnd), 1, jointLineColor);
  } else {
    if (kind != Kind::FIXED && kind != Kind::PIN) drawNode->drawSegment(first, second, 1, jointLineColor);
    drawNode->drawDot(first, 2, jointPointColor);
  }
  drawNode->drawDot(second, 2, jointPointColor);
}

}  // namespace engine
