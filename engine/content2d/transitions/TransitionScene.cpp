/*
 * Runs a change of scenes as a scene of its own that holds the leaving and the coming one and
 * draws both. beginTransition settles which scene leaves; onEnter shuts off events, enters the new
 * scene and calls animate, whose action goes through play. play appends finish, which puts both
 * scenes back into their plain state and schedules the switch by the director. onExit then ends
 * what onEnter began, so the two have to come as a pair.
 */
#include "engine/content2d/transitions/TransitionScene.h"

#include "engine/actions/CompositeActions.h"
#include "engine/actions/InstantActions.h"
#include "engine/director/Director.h"
#include "engine/events/EventDispatcher.h"
#include "engine/foundation/base/log.h"
#include "engine/foundation/time/Selector.h"
#include "kit/during.h"

namespace engine {

// What the transition's action does to the scenes, and not the game.
class TransitionScene::Movement : public Created<Movement, TargetedAction> {
 public:
  static Movement* create(TransitionScene* transition, FiniteTimeAction* action) { return with(transition, action); }
  void update(float time) override {
    // The cast holds because create takes only a TransitionScene as the target.
    static_cast<TransitionScene*>(getForcedTarget())->moveScenes([&] { TargetedAction::update(time); });
  }

 protected:
  auto fields() { return TargetedAction::fields(); }
  bool ready() { return TargetedAction::ready(); }
};

// ---- Creation ----

TransitionScene* TransitionScene::create(float duration, Scene* scene) {
  return make<TransitionScene, &TransitionScene::initWithDuration>(duration, scene);
}

bool TransitionScene::initWithDuration(float seconds, Scene* scene) {
  if (!scene || dynamic_cast<SceneTransition*>(scene)) {
    log("TransitionScene: expected a scene to change to, got %s", scene ? "another transition" : "none");
    return false;
  }
  if (!Scene::init()) return false;
  duration = seconds > 0 ? seconds : 0;  // one that is not a number would never pass
  inScene = scene;
  outScene = Director::getInstance()->getRunningScene();
  // With nothing running, an empty scene stands in, so that the later steps can use outScene
  // without asking for null.
  if (!outScene) outScene = Scene::create();
  // A virtual call, so it belongs here and not in a constructor, where the override of a kind
  // would not be reached.
  sceneOrder();
  return true;
}

// ---- Enter and exit ----

void TransitionScene::beginTransition(Scene* running) {
  outScene = running;
  // onEnter will enter inScene. If it is the running scene, it has to exit first, or it would be
  // entered twice and be both sides of the change.
  if (running == inScene) {  // it comes back, from an empty window
    running->onExitTransitionDidStart();
    running->onExit();
    outScene = nullptr;
  }
  if (!outScene) outScene = Scene::create();
}

// animate comes last, so that its action finds both scenes entered and told. The other half of
// their notices, onExit for the old scene and onEnterTransitionDidFinish for the new one, waits
// for onExit.
void TransitionScene::onEnter() {
  Scene::onEnter();
  Director::getInstance()->getEventDispatcher()->setEnabled(false);
  outScene->onExitTransitionDidStart();
  inScene->onEnter();
  moveScenes([this] { animate(); });
}

void TransitionScene::onExit() {
  Scene::onExit();
  if (covering) removeChild(covering);
  covering = nullptr;
  Director::getInstance()->getEventDispatcher()->setEnabled(true);
  outScene->setVisible(true);  // it may come back
  outScene->onExit();
  inScene->onEnterTransitionDidFinish();
}

void TransitionScene::visit(Renderer* renderer, const Mat4& parentTransform, unsigned parentFlags) {
  // One that stands in a scene that another one shows could show that scene again, and again.
  static bool visiting = false;
  // The flag is static and so shared by all transitions: one that is met while another is being
  // visited draws nothing.
  if (visiting) return;
  const kit::During visit(visiting, true);
  Scene::visit(renderer, parentTransform, parentFlags);
}

void TransitionScene::draw(Renderer* renderer, const Mat4& transform, unsigned flags) {
  Scene* lower = inSceneOnTop ? outScene : inScene;
  Scene* upper = inSceneOnTop ? inScene : outScene;
  // The scenes are held but not added as children, so they are visited by hand, the lower one
  // first for the upper one to paint over.
  lower->visit(renderer, transform, flags);
  upper->visit(renderer, transform, flags);
}

// ---- The movement ----

void TransitionScene::animate() { play(DelayTime::create(duration)); }

void TransitionScene::play(FiniteTimeAction* action) {
  runAction(Sequence::create(Movement::create(this, action), CallFunc::create([this] { finish(); })));
}

void TransitionScene::moveScenes(const std::function<void()>& move) {
  inScene->carry([&] { outScene->carry(move); });
}

void TransitionScene::playOnScenes(FiniteTimeAction* inAction, FiniteTimeAction* outAction) {
  play(Spawn::create(TargetedAction::create(inScene, inAction), TargetedAction::create(outScene, outAction)));
}

void TransitionScene::cover(Node* node, int tag) {
  covering = node;
  addChild(node, 2, tag);
}

void TransitionScene::hideOutShowIn() {
  inScene->setVisible(true);
  outScene->setVisible(false);
}

// ---- The end ----

void TransitionScene::finish() {
  if (!isRunning()) return log("TransitionScene::finish: expected a transition that is running");
  completeTransition();
  schedule(&TransitionScene::replaceWithInScene);  // the director may be in the middle of a frame
}

void TransitionScene::completeTransition() {
  // Actions stop before the reset; a step that came after it would move the scenes away again.
  stopAllActions();
  hideOutShowIn();
  for (Scene* scene : {inScene.get(), outScene.get()}) {
    scene->setPosition(0, 0);
    scene->setScale(1);
    scene->setRotation(0);
    scene->setAdditionalTransform(static_cast<const Mat4*>(nullptr));
    scene->endCarrying();
  }
}

void TransitionScene::replaceWithInScene(float) {
  unschedule(&TransitionScene::replaceWithInScene);
  Director::getInstance()->replaceScene(inScene);
}

// ---- TransitionSceneOriented ----

TransitionSceneOriented* TransitionSceneOriented::create(float duration, Scene* scene, int orientation) {
  return make<TransitionSceneOriented, &TransitionSceneOriented::initWithDuration>(duration, scene, orientation);
}

bool TransitionSceneOriented::initWithDuration(float duration, Scene* scene, int value) {
  // Set before the base runs, because that calls sceneOrder, and an override may depend on the
  // side.
  orientation = value;
  return TransitionScene::initWithDuration(duration, scene);
}

}  // namespace engine
