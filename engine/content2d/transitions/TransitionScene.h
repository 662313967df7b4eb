// Changes scenes with a movement: give the director a transition in place of the next scene.
//   director->replaceScene(TransitionFade::create(0.5, menuScene));
// It holds the scene that leaves and the one that comes, shows both for its duration, and makes room for the second.
// Touches, keys and the game's own events reach nobody meanwhile; both scenes go on running.
//
// A kind of transition overrides animate() and plays one action there. All actions run on the transition itself, aimed
// at the scenes, so that the scenes can stop theirs as they like, and none outlives the transition.
#pragma once
#include "engine/director/SceneTransition.h"
#include "engine/foundation/base/make.h"
#include "engine/scene/core/Scene.h"

namespace engine {

class ActionInterval;
class FiniteTimeAction;

class TransitionScene : public Scene, public SceneTransition {
 public:
  // Null without a scene, or when that is a transition itself. This one shows the new scene at once and only waits.
  static TransitionScene* create(float duration, Scene* scene);
  bool initWithDuration(float duration, Scene* scene);

  Scene* getInScene() const override { return inScene; }
  Scene* getOutScene() const override { return outScene; }  // from the start on the one that ran before
  float getDuration() const { return duration; }
  void finish();  // leaves the rest out; the new scene takes over with the next frame
  void hideOutShowIn();

  void onEnter() override;
  void onExit() override;
  using Scene::visit;
  void visit(Renderer* renderer, const Mat4& parentTransform, unsigned parentFlags) override;
  using Scene::draw;
  void draw(Renderer* renderer, const Mat4& transform, unsigned flags) override;

  // ---- For the director ----
  void beginTransition(Scene* running) override;
  void completeTransition() override;

 protected:
  virtual void sceneOrder() { inSceneOnTop = true; }
  virtual void animate();               // at the end of onEnter; this one waits for the duration and finishes
  void play(FiniteTimeAction* action);  // and finishes after it
  // Runs an action on each scene at the same time, then finishes.
  void playOnScenes(FiniteTimeAction* inAction, FiniteTimeAction* outAction);
  void cover(Node* node, int tag);  // puts it over both scenes until the transition exits

  RefPtr<Scene> inScene, outScene;
  float duration = 0;
  bool inSceneOnTop = false;

 private:
  class Movement;
  void moveScenes(const std::function<void()>& move);
  void replaceWithInScene(float);

  RefPtr<Node> covering;
};

// Turns to one of two sides.
class TransitionSceneOriented : public TransitionScene {
 public:
  static TransitionSceneOriented* create(float duration, Scene* scene, int orientation);
  bool initWithDuration(float duration, Scene* scene, int orientation);

 protected:
  int orientation = 0;
};

// Transitions whose movement is eased: they wrap their action.
class TransitionEaseScene {
 public:
  virtual ~TransitionEaseScene() = default;
  virtual ActionInterval* easeActionWithAction(ActionInterval* action) = 0;
};

// The base of a kind that needs no more than a duration and a scene: class TransitionX : public TransitionKind<…X>.
template <class Self, class Base = TransitionScene>
class TransitionKind : public Base {
 public:
  static Self* create(float duration, Scene* scene) {
    return make<Self, &TransitionScene::initWithDuration>(duration, scene);
  }
};

}  // namespace engine
