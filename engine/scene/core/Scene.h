// The root of a tree that the director shows: Director::runWithScene, replaceScene, pushScene. It draws its tree once
// for each camera that is in it; its own default camera shows the window as it is.
#pragma once
#include <functional>
#include <optional>
#include <vector>

#include "engine/renderer/queue/CustomCommand.h"
#include "engine/renderer/queue/GroupCommand.h"
#include "engine/scene/core/Node.h"

namespace engine {

class BaseLight;
class Camera;
class EventListenerCustom;
class SceneWorld;
struct Viewpoint;

class Scene : public Node {
 public:
  static Scene* create();
  static Scene* createWithSize(const Size& size);
  static Scene* createWithPhysics();  // null without a physics simulation
  Scene();
  ~Scene() override;
  bool init() override;
  bool initWithPhysics();
  std::string getDescription() const override;

  void render(Renderer* renderer);
  using Node::visit;
  void visit(Renderer* renderer, const Mat4& parentTransform, unsigned parentFlags) override;
  static Mat4 placeInScene(const Node& node);                // wherever the scene itself has moved
  static Mat4 placeUncarried(const Node& node);              // in the world, as if no transition carried the scene
  void removeAllChildrenWithCleanup(bool cleanup) override;  // all but the default camera, without which all is dark

  // Those that are in the scene, in the order in which they came.
  const std::vector<Camera*>& getCameras() const { return cameras; }
  Camera* getDefaultCamera() const { return defaultCamera; }
  const std::vector<BaseLight*>& getLights() const { return lights; }

  SceneWorld* getPhysicsWorld() const { return physicsWorld.get(); }
  void addChildToPhysicsWorld(Node* child);  // the bodies of its whole subtree
  void cleanup() override;
  void update(float delta) override;

  // For transitions: where `move` puts the scene is no movement of the game. The pictures of all its cameras move
  // alike, and nothing in it stays behind or follows more slowly.
  void carry(const std::function<void()>& move);
  void endCarrying() { carried.reset(); }
  Vec2 getUncarriedPosition() const { return uncarried().position; }

 private:
  friend class Camera;
  friend class BaseLight;
  template <class Function>
  void forEachCamera(const Function& draw);
  bool showsTheWindow(const Camera& camera) const;
  class Look;
  static Viewpoint viewOf(const Camera& camera);

  std::vector<Camera*> cameras;
  std::vector<BaseLight*> lights;
  RefPtr<Camera> defaultCamera;
  RefPtr<EventListenerCustom> projectionListener;
  std::unique_ptr<SceneWorld> physicsWorld;
  struct Place {
    Mat4 transform;
    Vec2 position;
  };
  Place uncarried() const;  // where the game has put it
  struct Carried {
    Place from, to;
  };
  std::optional<Carried> carried;
  GroupCommand group;
  CustomCommand beginCommand;
};

}  // namespace engine
