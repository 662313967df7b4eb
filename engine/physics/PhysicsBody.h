// The rigid body that a node carries: node->setPhysicsBody(PhysicsBody::createBox(size)). In a scene with physics it
// moves its node after every step, and whatever moves the node moves it. Places count from the scene; the rotation is a
// node's, clockwise in degrees, but angular velocities and torques are counter-clockwise, in radians.
#pragma once
#include <memory>
#include <vector>

#include "engine/foundation/base/Vector.h"
#include "engine/foundation/math/Geometry.h"
#include "engine/physics/PhysicsShape.h"
#include "engine/physics/PhysicsWorld.h"

namespace engine {

struct SpaceBody;

class PhysicsBody : public NodeBody {
 public:
  using Material = PhysicsShapeMaterial;
  static constexpr Material DEFAULT_MATERIAL = {0.1f, 0.5f, 0.5f};

  // ---- Creation: null for what is refused. Bodies of edges are static ----
  static PhysicsBody* create(float mass = 0, float moment = 0);  // 0: that of its shapes, or 1 and 200 without
  static PhysicsBody* createCircle(float radius, const Material& material = DEFAULT_MATERIAL, const Vec2& offset = {});
  static PhysicsBody* createBox(const Size& size, const Material& material = DEFAULT_MATERIAL, const Vec2& offset = {});
  static PhysicsBody* createPolygon(const std::vector<Vec2>& points, const Material& material = DEFAULT_MATERIAL,
                                    const Vec2& offset = {});
  static PhysicsBody* createEdgeSegment(const Vec2& a, const Vec2& b, const Material& material = DEFAULT_MATERIAL,
                                        float border = 1);
  static PhysicsBody* createEdgeBox(const Size& size, const Material& material = DEFAULT_MATERIAL, float border = 1,
                                    const Vec2& offset = {});
  static PhysicsBody* createEdgePolygon(const std::vector<Vec2>& points, const Material& material = DEFAULT_MATERIAL,
                                        float border = 1);
  static PhysicsBody* createEdgeChain(const std::vector<Vec2>& points, const Material& material = DEFAULT_MATERIAL,
                                      float border = 1);
  PhysicsBody();
  ~PhysicsBody() override;  // ends its joints
  bool init(float mass, float moment);
  static PhysicsBody* of(const Node* node);  // null without one

  // ---- Shapes ----
  PhysicsShape* addShape(PhysicsShape* shape, bool addMassAndMoment = true);  // takes it from another body
  void removeShape(PhysicsShape* shape, bool reduceMassAndMoment = true);
  void removeShape(int tag, bool reduceMassAndMoment = true) { removeShape(getShape(tag), reduceMassAndMoment); }
  void removeAllShapes(bool reduceMassAndMoment = true);
  const Vector<PhysicsShape*>& getShapes() const { return shapes; }
  PhysicsShape* getFirstShape() const { return shapes.empty() ? nullptr : shapes.front(); }
  PhysicsShape* getShape(int tag) const;

  // ---- Mass and moment: the first that is added replaces the default, which returns when nothing is left ----
  void addMass(float mass);
  void addMoment(float moment);
  float getMass() const { return mass ? mass : 1; }
  void setMass(float mass);  // 0 and less are ignored
  float getMoment() const { return moment ? moment : 200; }
  void setMoment(float moment);

  // ---- Switches ----
  bool isDynamic() const { return dynamic; }
  void setDynamic(bool dynamic);  // a static body moves only with its node
  bool isGravityEnabled() const;
  void setGravityEnable(bool enable);
  bool isRotationEnabled() const { return rotationEnabled; }
  void setRotationEnable(bool enable);  // off: no force turns it, but a spin that it has goes on
  bool isEnabled() const { return enabled; }
  void setEnable(bool enable);  // a disabled body stays in its world's list, and takes no part
  bool isResting() const;
  void setResting(bool resting);  // stands still until it is set in motion, or touched by a dynamic body that is awake
  float getLinearDamping() const { return linearDamping; }
  void setLinearDamping(float perSecond);
  float getAngularDamping() const { return angularDamping; }
  void setAngularDamping(float perSecond);

  // ---- Where it belongs ----
  int getTag() const { return tag; }
  void setTag(int value) { tag = value; }
  Node* getNode() const { return node; }
  PhysicsWorld* getWorld() const override { return world; }
  const std::vector<PhysicsJoint*>& getJoints() const { return joints; }
  void removeFromWorld() override;

  // ---- Forces and motion. Offsets do not turn with the body ----
  void applyForce(const Vec2& force, const Vec2& offset = {});  // adds up, and acts until resetForces
  void resetForces();
  void applyImpulse(const Vec2& impulse, const Vec2& offset = {});
  void applyTorque(float torque);  // replaces the one before
  Vec2 getVelocity() const;
  void setVelocity(const Vec2& velocity);
  float getAngularVelocity() const;
  void setAngularVelocity(float velocity);
  Vec2 getVelocityAtLocalPoint(const Vec2& point) const;
  Vec2 getVelocityAtWorldPoint(const Vec2& point) const;
  float getVelocityLimit() const;
  void setVelocityLimit(float limit);
  float getAngularVelocityLimit() const;
  void setAngularVelocityLimit(float limit);

  // ---- Place: games set it through the node ----
  Vec2 world2Local(const Vec2& point) const;
  Vec2 local2World(const Vec2& point) const;
  Vec2 getPosition() const override;
  void setPosition(const Vec2& position) override;
  float getRotation() const override;
  void setRotation(float degrees) override;
  const Vec2& getPositionOffset() const { return positionOffset; }
  void setPositionOffset(const Vec2& offset);  // of the body from its node, which stays
  float getRotationOffset() const { return rotationOffset; }
  void setRotationOffset(float degrees);  // a change of up to half a degree is ignored
  void setScale(float both) { setScale(both, both); }
  void setScale(float x, float y) override;
  void setScaleX(float x);
  void setScaleY(float y);

  // ---- Partners: set for all shapes that it has now, read from the first ----
  int getCategoryBitmask() const { return shapes.empty() ? ~0 : shapes.front()->getCategoryBitmask(); }
  void setCategoryBitmask(int mask);
  int getCollisionBitmask() const { return shapes.empty() ? ~0 : shapes.front()->getCollisionBitmask(); }
  void setCollisionBitmask(int mask);
  int getContactTestBitmask() const { return shapes.empty() ? 0 : shapes.front()->getContactTestBitmask(); }
  void setContactTestBitmask(int mask);
  int getGroup() const { return shapes.empty() ? 0 : shapes.front()->getGroup(); }
  void setGroup(int group);

 private:
  friend class PhysicsJoint;
  friend class PhysicsShape;
  friend class PhysicsWorld;
  friend class Space;
  friend struct SpaceJoint;
  static PhysicsBody* createWith(PhysicsShape* shape);
  double getEffectiveMass() const { return dynamic ? getMass() : INFINITY; }
  double getEffectiveMoment() const { return dynamic && rotationEnabled ? getMoment() : INFINITY; }
  void changed();  // the space hears of it before its next step or query
  void moved();
  void awaitScale();  // the shapes are updated after the next step
  void update(float delta);

  std::shared_ptr<SpaceBody> part;
  PhysicsWorld* world = nullptr;
  std::ptrdiff_t place = 0;  // in the world's list
  float linearDamping = 0, angularDamping = 0;
  Vec2 positionOffset;
  float rotationOffset = 0;
  float mass = 0, moment = 0;  // 0: the default
  int tag = 0;
  bool dynamic = true, enabled = true, rotationEnabled = true;
  bool awaitsScale = false;  // in its world
  Vector<PhysicsShape*> shapes;
  std::vector<PhysicsJoint*> joints;
};

}  // namespace engine
