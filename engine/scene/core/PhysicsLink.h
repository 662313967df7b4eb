// What a node and a scene need of a physics simulation. The bodies and worlds of engine/physics derive from these; a
// game without physics pays one comparison for it.
#pragma once
#include "engine/foundation/base/Ref.h"
#include "engine/foundation/math/Vec2.h"

namespace engine {

class Node;
class Scene;
class NodeBody;

class SceneWorld {
 public:
  virtual ~SceneWorld() = default;
  virtual void addBody(NodeBody* body) = 0;  // nothing when it is in this world already
  virtual void update(float delta) = 0;      // the scene's own call, once a frame
  virtual bool isAutoStep() const = 0;
  virtual Scene* getScene() const = 0;

  // Registered by engine/physics; null while there is no simulation, and may return null.
  static inline SceneWorld* (*createForScene)(Scene* scene) = nullptr;
};

class NodeBody : public Ref {
 public:
  // In the units of the world's scene; angles clockwise in degrees.
  virtual void setPosition(const Vec2& position) = 0;
  virtual Vec2 getPosition() const = 0;
  virtual void setRotation(float degrees) = 0;
  virtual float getRotation() const = 0;
  virtual void setScale(float x, float y) = 0;
  virtual void removeFromWorld() = 0;  // may run the handlers of its contacts
  virtual SceneWorld* getWorld() const = 0;

  Node* node = nullptr;      // set and cleared by Node::setPhysicsBody
  bool movesNode = false;    // while the body writes its position into the node, which then must not push it back
  bool rotatesNode = false;  // the same for the rotation
  bool mirrored = false;     // by a node above its own, when that last told it its rotation
};

}  // namespace engine
