// Draws the shapes and joints of a world into a node of its scene, which it takes away when it ends. The world keeps
// one while its debug draw mask is not 0.
#pragma once
#include "engine/foundation/base/RefPtr.h"

namespace engine {

class DrawNode;
class PhysicsJoint;
class PhysicsShape;
class PhysicsWorld;
class Scene;

class PhysicsDebugDraw {
 public:
  explicit PhysicsDebugDraw(const PhysicsWorld& world);
  ~PhysicsDebugDraw();

  void show();  // puts the node into the scene, also after the game has emptied that
  void begin();
  void drawShape(const PhysicsShape& shape);  // expects one with a body
  void drawJoint(const PhysicsJoint& joint);  // nothing for those that only turn

 private:
  WeakPtr<Scene> scene;
  RefPtr<DrawNode> drawNode;
};

}  // namespace engine
