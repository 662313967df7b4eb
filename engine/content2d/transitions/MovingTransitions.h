// Transitions that move, turn and scale the scenes themselves, or cover them with a colour.
#pragma once
#include "engine/content2d/transitions/TransitionScene.h"
#include "engine/foundation/math/Color.h"

namespace engine {

// ---- Zooms ----

class TransitionRotoZoom : public TransitionKind<TransitionRotoZoom> {
 protected:
  void animate() override;
};

class TransitionJumpZoom : public TransitionKind<TransitionJumpZoom> {
 protected:
  void animate() override;
};

class TransitionShrinkGrow : public TransitionKind<TransitionShrinkGrow>, public TransitionEaseScene {
 public:
  ActionInterval* easeActionWithAction(ActionInterval* action) override;

 protected:
  void animate() override;
};

// ---- The new scene moves over the old one, from the left, the right, the top or the bottom ----

class TransitionMoveInL : public TransitionKind<TransitionMoveInL>, public TransitionEaseScene {
 public:
  virtual ActionInterval* action();
  ActionInterval* easeActionWithAction(ActionInterval* action) override;

 protected:
  void animate() override;
  virtual Vec2 side() const { return {-1, 0}; }  // where the new scene stands at first, in windows
};
class TransitionMoveInR : public TransitionKind<TransitionMoveInR, TransitionMoveInL> {
 protected:
  Vec2 side() const override { return {1, 0}; }
};
class TransitionMoveInT : public TransitionKind<TransitionMoveInT, TransitionMoveInL> {
 protected:
  Vec2 side() const override { return {0, 1}; }
};
class TransitionMoveInB : public TransitionKind<TransitionMoveInB, TransitionMoveInL> {
 protected:
  Vec2 side() const override { return {0, -1}; }
};

// ---- The new scene pushes the old one out ----

class TransitionSlideInL : public TransitionKind<TransitionSlideInL>, public TransitionEaseScene {
 public:
  virtual ActionInterval* action();
  ActionInterval* easeActionWithAction(ActionInterval* action) override;

 protected:
  void sceneOrder() override;
  void animate() override;
  virtual Vec2 side() const { return {-1, 0}; }

 private:
  Vec2 start() const;
};
class TransitionSlideInR : public TransitionKind<TransitionSlideInR, TransitionSlideInL> {
 protected:
  Vec2 side() const override { return {1, 0}; }
};
class TransitionSlideInT : public TransitionKind<TransitionSlideInT, TransitionSlideInL> {
 protected:
  Vec2 side() const override { return {0, 1}; }
};
class TransitionSlideInB : public TransitionKind<TransitionSlideInB, TransitionSlideInL> {
 protected:
  Vec2 side() const override { return {0, -1}; }
};

// ---- The scenes are the two sides of a card ----

// Orientation: 1 right over (X) or down over (Y), 0 left over or up over.
class FlipTransition : public TransitionSceneOriented {
 protected:
  // Angles are those of the axis; `positive` is the orientation that turns the card by a positive angle.
  void flip(int positive, float outAngle, float inAngle, bool zoom);
};

// `standard` is the orientation when none is given.
template <class Self, int standard>
class FlipKind : public FlipTransition {
 public:
  static Self* create(float duration, Scene* scene) { return create(duration, scene, standard); }
  static Self* create(float duration, Scene* scene, int orientation) {
    return make<Self, &TransitionSceneOriented::initWithDuration>(duration, scene, orientation);
  }
};

class TransitionFlipX : public FlipKind<TransitionFlipX, 1> {
 protected:
  void animate() override { flip(1, 0, 0, false); }
};
class TransitionFlipY : public FlipKind<TransitionFlipY, 0> {
 protected:
  void animate() override { flip(0, 90, 90, false); }
};
class TransitionFlipAngular : public FlipKind<TransitionFlipAngular, 1> {
 protected:
  void animate() override { flip(1, 45, -45, false); }
};
class TransitionZoomFlipX : public FlipKind<TransitionZoomFlipX, 1> {
 protected:
  void animate() override { flip(1, 0, 0, true); }
};
class TransitionZoomFlipY : public FlipKind<TransitionZoomFlipY, 0> {
 protected:
  void animate() override { flip(0, 90, 90, true); }
};
class TransitionZoomFlipAngular : public FlipKind<TransitionZoomFlipAngular, 1> {
 protected:
  void animate() override { flip(1, 45, -45, true); }
};

// ---- Through a colour ----

class TransitionFade : public TransitionScene {
 public:
  static TransitionFade* create(float duration, Scene* scene, const Color3B& color = Color3B::BLACK);
  bool initWithDuration(float duration, Scene* scene, const Color3B& color);

 protected:
  void animate() override;

 private:
  Color3B color;
};

}  // namespace engine
