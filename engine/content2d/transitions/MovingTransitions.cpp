#include "engine/content2d/transitions/MovingTransitions.h"

#include "engine/actions/AppearanceActions.h"
#include "engine/actions/CameraActions.h"
#include "engine/actions/CompositeActions.h"
#include "engine/actions/EaseActions.h"
#include "engine/actions/InstantActions.h"
#include "engine/actions/TransformActions.h"
#include "engine/scene/layer/LayerColor.h"

namespace engine {

namespace {

// Around a point of the window, in parts of its size, both scenes turn and shrink. A scene that is older than the
// window's present size has another one, and a game may have given it its own.
void turnAround(const Vec2& point, const Size& window, Scene* scene) {
  const Size& size = scene->getContentSize();
  if (size.width == 0 || size.height == 0) return scene->setAnchorPoint(point);
  scene->setAnchorPoint({point.x * (window.width / size.width), point.y * (window.height / size.height)});
}

}  // namespace

// ---- Zooms ----

void TransitionRotoZoom::animate() {
  inScene->setScale(0.001f);
  outScene->setScale(1);
  turnAround({0.5f, 0.5f}, contentSize, inScene);
  turnAround({0.5f, 0.5f}, contentSize, outScene);
  float half = duration / 2;
  auto* away = Sequence::create(Spawn::create(ScaleBy::create(half, 0.001f), RotateBy::create(half, 720)),
                                DelayTime::create(half));
  playOnScenes(away->reverse(), away);
}

void TransitionJumpZoom::animate() {
  inScene->setScale(0.5f);
  inScene->setPosition(contentSize.width, 0);
  turnAround({0.5f, 0.5f}, contentSize, inScene);
  turnAround({0.5f, 0.5f}, contentSize, outScene);
  float quarter = duration / 4, width = contentSize.width;
  auto* jump = JumpBy::create(quarter, {-width, 0}, width / 4, 2);
  playOnScenes(Sequence::create(DelayTime::create(duration / 2), jump->clone(), ScaleTo::create(quarter, 1)),
               Sequence::create(ScaleTo::create(quarter, 0.5f), jump));
}

void TransitionShrinkGrow::animate() {
  inScene->setScale(0.001f);
  outScene->setScale(1);
  turnAround({2 / 3.f, 0.5f}, contentSize, inScene);
  turnAround({1 / 3.f, 0.5f}, contentSize, outScene);
  playOnScenes(easeActionWithAction(ScaleTo::create(duration, 1)),
               easeActionWithAction(ScaleTo::create(duration, 0.01f)));
}

ActionInterval* TransitionShrinkGrow::easeActionWithAction(ActionInterval* action) {
  return EaseOut::create(action, 2);
}

// ---- Over the old scene ----

void TransitionMoveInL::animate() {
  inScene->setPosition(side().x * contentSize.width, side().y * contentSize.height);
  play(TargetedAction::create(inScene, easeActionWithAction(action())));
}

ActionInterval* TransitionMoveInL::action() { return MoveTo::create(duration, {0, 0}); }

ActionInterval* TransitionMoveInL::easeActionWithAction(ActionInterval* action) { return EaseOut::create(action, 2); }

// ---- Pushing the old scene ----

// Half a point less than a window, so that no gap opens between the scenes.
Vec2 TransitionSlideInL::start() const {
  return {side().x * (contentSize.width - 0.5f), side().y * (contentSize.height - 0.5f)};
}

// Always the same scene covers the seam, whichever comes: that on the right, or below.
void TransitionSlideInL::sceneOrder() { inSceneOnTop = side().x > 0 || side().y < 0; }

void TransitionSlideInL::animate() {
  inScene->setPosition(start());
  playOnScenes(easeActionWithAction(action()), easeActionWithAction(action()));
}

ActionInterval* TransitionSlideInL::action() { return MoveBy::create(duration, -start()); }

ActionInterval* TransitionSlideInL::easeActionWithAction(ActionInterval* action) { return EaseOut::create(action, 2); }

// ---- Flips ----

void FlipTransition::flip(int positive, float outAngle, float inAngle, bool zoom) {
  float half = duration / 2, way = orientation == positive ? 90 : -90;
  auto turn = [&](float from, float axis, float scale) -> FiniteTimeAction* {
    auto* camera = OrbitCamera::create(half, 1, 0, from, way, axis, 0);
    if (!zoom) return camera;
    return Spawn::create(camera, ScaleTo::create(half, scale));
  };
  for (Scene* scene : {inScene.get(), outScene.get()}) turnAround({0.5f, 0.5f}, contentSize, scene);
  inScene->setVisible(false);
  if (zoom) inScene->setScale(0.5f);
  // The old scene turns until it is seen edge-on; from there the new one turns on.
  playOnScenes(Sequence::create(DelayTime::create(half), Show::create(), turn(way > 0 ? 270 : 90, inAngle, 1)),
               Sequence::create(turn(0, outAngle, 0.5f), Hide::create(), DelayTime::create(half)));
}

// ---- TransitionFade ----

TransitionFade* TransitionFade::create(float duration, Scene* scene, const Color3B& color) {
  return make<TransitionFade, &TransitionFade::initWithDuration>(duration, scene, color);
}

bool TransitionFade::initWithDuration(float duration, Scene* scene, const Color3B& value) {
  color = value;
  return TransitionScene::initWithDuration(duration, scene);
}

void TransitionFade::animate() {
  inScene->setVisible(false);
  auto* layer = LayerColor::create(Color4B(color.r, color.g, color.b, 0));
  cover(layer, int(0xFADEFADE));
  play(Sequence::create(TargetedAction::create(layer, FadeIn::create(duration / 2)),
                        CallFunc::create([this] { hideOutShowIn(); }),
                        TargetedAction::create(layer, FadeOut::create(duration / 2))));
}

}  // namespace engine
