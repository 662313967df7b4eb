// What a body collides with: an outline, a material and the masks that choose its partners. PhysicsShapes.h has the
// kinds and their creators; PhysicsBody::addShape gives one a body. Points count from the body's middle.
#pragma once
#include <vector>

#include "engine/foundation/base/Ref.h"
#include "engine/foundation/math/Vec2.h"

namespace engine {

class PhysicsBody;

constexpr float PHYSICS_INFINITY = INFINITY;  // as a mass or moment: nothing moves or turns it

struct PhysicsShapeMaterial {
  float density = 0;
  float restitution = 0;  // of a pair: the product of both, as with friction
  float friction = 0;
};

class PhysicsShape : public Ref {
 public:
  enum class Type { UNKNOWN, CIRCLE, BOX, POLYGON, EDGESEGMENT, EDGEBOX, EDGEPOLYGON, EDGECHAIN };
  static constexpr PhysicsShapeMaterial DEFAULT_MATERIAL = {0, 0.5f, 0.5f};
  struct Outline {
    std::vector<Vec2> points;  // of a circle its centre
    float radius = 0;          // of a circle; of an edge its border
  };

  bool init(Type type, Outline outline, const PhysicsShapeMaterial& material);
  Type getType() const { return type; }
  PhysicsBody* getBody() const { return body ? body : leftBody; }
  int getTag() const { return tag; }
  void setTag(int value) { tag = value; }

  // ---- Mass and material: the body's mass and moment follow. Negative masses, moments and densities are ignored ----
  float getArea() const { return area; }
  float getMass() const { return mass; }
  void setMass(float mass);
  float getMoment() const { return moment; }
  void setMoment(float moment);
  float calculateDefaultMoment() const;  // that its mass and outline give
  float getDensity() const { return material.density; }
  void setDensity(float density);  // changes the mass, not the moment
  float getRestitution() const { return material.restitution; }
  void setRestitution(float restitution);
  float getFriction() const { return material.friction; }
  void setFriction(float friction);
  const PhysicsShapeMaterial& getMaterial() const { return material; }
  void setMaterial(const PhysicsShapeMaterial& material);

  // ---- Partners: asked when a pair begins to touch ----
  // Two shapes collide when each one's collision mask shares a bit with the other's category, and are reported when the
  // same holds for their contact-test masks. Those of one group always collide above 0, and never below 0.
  int getCategoryBitmask() const { return categoryBitmask; }
  void setCategoryBitmask(int mask) { categoryBitmask = mask; }
  int getCollisionBitmask() const { return collisionBitmask; }
  void setCollisionBitmask(int mask) { collisionBitmask = mask; }
  int getContactTestBitmask() const { return contactTestBitmask; }
  void setContactTestBitmask(int mask) { contactTestBitmask = mask; }
  int getGroup() const { return group; }
  void setGroup(int group);

  // ---- Outline ----
  Outline getOutline() const;  // at the present scale
  bool isEdge() const { return type >= Type::EDGESEGMENT; }
  std::size_t getSegmentCount() const;  // of an edge: each from its point to the next, or back to the first
  Vec2 getOffset() const;               // the centre of a circle or a box, else zero
  Vec2 getCenter() const;
  bool containsPoint(const Vec2& point);  // of the scene
  static Vec2 getPolyonCenter(const std::vector<Vec2>& points);
  static void recenterPoints(std::vector<Vec2>& points, const Vec2& center = {});

  // ---- Scale: of the first outline, from the next update on; area and mass stay. A circle has only one ----
  void setScale(float both) { setScale(both, both); }
  void setScale(float x, float y);
  void setScaleX(float x) { setScale(x, newScale.y); }
  void setScaleY(float y) { setScale(type == Type::CIRCLE ? y : newScale.x, y); }
  bool awaitsScale() const { return scale != newScale; }
  void update();  // the world's call after a step

 protected:
  PhysicsShape() = default;
  int getFirstPointsCount() const { return int(first.points.size()); }

 private:
  friend class PhysicsBody;
  friend class Space;
  void changed();

  PhysicsBody* body = nullptr;      // which clears it
  PhysicsBody* leftBody = nullptr;  // while handlers hear that its contacts end because it leaves this one
  bool placed = false;              // the space has it on `body`
  Type type = Type::UNKNOWN;
  Outline first;
  Vec2 reach;  // of the first outline along each axis
  Vec2 scale = {1, 1}, newScale = {1, 1};
  float area = 0, mass = 0, moment = 0;
  PhysicsShapeMaterial material;
  int tag = 0;
  int categoryBitmask = ~0, collisionBitmask = ~0, contactTestBitmask = 0;
  int group = 0;
};

}  // namespace engine
