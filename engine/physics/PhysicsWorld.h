// The simulation of one scene: Scene::createWithPhysics makes it, and it ends with the scene. The bodies of the scene's
// nodes join it by themselves; the scene steps it once a frame. Handlers of contacts and queries may change or end
// anything; what the handler of a contact adds or removes takes effect after the step.
#pragma once
#include <functional>
#include <list>
#include <memory>

#include "engine/foundation/base/RefPtr.h"
#include "engine/foundation/base/Vector.h"
#include "engine/foundation/math/Geometry.h"
#include "engine/scene/core/PhysicsLink.h"

namespace engine {

class PhysicsBody;
class PhysicsDebugDraw;
class PhysicsJoint;
class PhysicsShape;
class PhysicsWorld;
class Space;

struct PhysicsRayCastInfo {
  PhysicsShape* shape = nullptr;
  Vec2 start, end;
  Vec2 contact, normal;
  float fraction = 0;  // of the way from start to end
};

// False ends the query.
using PhysicsRayCastCallback = std::function<bool(PhysicsWorld&, const PhysicsRayCastInfo&, void* data)>;
using PhysicsQueryCallback = std::function<bool(PhysicsWorld&, PhysicsShape&, void* data)>;

class PhysicsWorld : public SceneWorld {
 public:
  enum DebugDraw { DEBUGDRAW_NONE, DEBUGDRAW_SHAPE, DEBUGDRAW_JOINT, DEBUGDRAW_CONTACT = 4, DEBUGDRAW_ALL = 7 };
  static constexpr int MOST_SUBSTEPS = 1000;

  explicit PhysicsWorld(Scene* scene);
  ~PhysicsWorld() override;                     // ends its joints, and sends no events
  static PhysicsWorld* of(const Scene* scene);  // null without one
  Scene* getScene() const override { return scene; }

  // ---- Bodies ----
  void addBody(NodeBody* body) override;  // the nodes' call; takes it from another world
  void removeBody(PhysicsBody* body);     // ends its joints
  void removeBody(int tag) { removeBody(getBody(tag)); }
  void removeAllBodies();                            // the joints stay
  const Vector<PhysicsBody*>& getAllBodies() const;  // in the order in which they came
  PhysicsBody* getBody(int tag) const;

  // ---- Joints ----
  void addJoint(PhysicsJoint* joint);                          // takes it from another world
  void removeJoint(PhysicsJoint* joint, bool destroy = true);  // one that is not destroyed can be added again
  void removeAllJoints(bool destroy = true);
  const std::list<PhysicsJoint*>& getAllJoints() const { return joints; }

  // ---- Time ----
  void update(float delta) override;
  void step(float delta);  // one step of this length; nothing while stepping is automatic
  bool isAutoStep() const override { return autoStep; }
  void setAutoStep(bool value) { autoStep = value; }
  float getSpeed() const { return speed; }
  void setSpeed(float speed);  // of automatic steps: 0.5 is slow motion, 0 stands still; less is ignored
  int getUpdateRate() const { return updateRate; }
  void setUpdateRate(int frames);  // for one automatic update; less than 1 is ignored
  int getSubsteps() const { return substeps; }
  void setSubsteps(int steps);  // of one automatic step, from 1; more than 1 set the update rate to 1
  Vec2 getGravity() const;
  void setGravity(const Vec2& gravity);

  // ---- Queries: in no order, and an edge once for each segment that is found ----
  void rayCast(PhysicsRayCastCallback callback, const Vec2& start, const Vec2& end, void* data = nullptr);
  void queryRect(PhysicsQueryCallback callback, const Rect& rect, void* data = nullptr);  // by bounding boxes
  void queryPoint(PhysicsQueryCallback callback, const Vec2& point, void* data = nullptr);
  Vector<PhysicsShape*> getShapes(const Vec2& point);
  PhysicsShape* getShape(const Vec2& point);  // that in which the point lies deepest, or null

  // ---- Outlines over the scene ----
  int getDebugDrawMask() const { return debugDrawMask; }
  void setDebugDrawMask(int mask);  // 0 none, 1 shapes, 2 joints, 7 all

 private:
  friend class PhysicsBody;
  friend class PhysicsJoint;
  void settle();  // may end the scene, and so this world
  void dismiss(PhysicsBody* body);
  bool admitsStep(float delta) const;
  void advanceEvenly(float time);
  void advance(float seconds);
  void report(const Vector<PhysicsShape*>& shapes, const std::function<bool(std::ptrdiff_t)>& tell);
  void debugDraw();

  Scene* scene;
  std::unique_ptr<Space> space;
  mutable Vector<PhysicsBody*> bodies;  // with gaps, so that many can leave in linear time
  mutable std::ptrdiff_t gaps = 0;
  std::list<PhysicsJoint*> joints;
  std::vector<WeakPtr<PhysicsBody>> rescaled;  // since the last step
  bool autoStep = true;
  float speed = 1;
  int updateRate = 1, substeps = 1;
  int updateRateCount = 0;  // frames and seconds since the last update
  float updateTime = 0;
  float stepCost = 0;  // the seconds that each step of the last update took
  int queries = 0;     // whose callbacks are running
  int debugDrawMask = DEBUGDRAW_NONE;
  std::shared_ptr<PhysicsDebugDraw> debugDrawer;
};

}  // namespace engine
