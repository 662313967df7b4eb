// Transitions that show a scene through a grid and let a grid effect tear, curl or dissolve it.
#pragma once
#include "engine/content2d/transitions/TransitionScene.h"

namespace engine {

class NodeGrid;

class GridTransition : public TransitionScene {
 public:
  void completeTransition() override;
  using Scene::draw;
  void draw(Renderer* renderer, const Mat4& transform, unsigned flags) override;

 protected:
  GridTransition();
  ~GridTransition() override;
  // Plays the effect on `torn`, above `flat`, which may be null.
  void playOnGrid(Scene* torn, Scene* flat, FiniteTimeAction* effect);
  Size gridOfSquares() const;  // 12 rows of tiles

  RefPtr<NodeGrid> grid;  // null unless the effect is running

 private:
  RefPtr<Scene> flat;
};

// ---- The old scene's tiles vanish, in random order or from one side on ----

class TransitionTurnOffTiles : public TransitionKind<TransitionTurnOffTiles, GridTransition>,
                               public TransitionEaseScene {
 public:
  ActionInterval* easeActionWithAction(ActionInterval* action) override { return action; }

 protected:
  void sceneOrder() override { inSceneOnTop = false; }
  void animate() override;
};

class TransitionFadeTR : public TransitionKind<TransitionFadeTR, GridTransition>, public TransitionEaseScene {
 public:
  virtual ActionInterval* actionWithSize(const Size& size);
  ActionInterval* easeActionWithAction(ActionInterval* action) override { return action; }

 protected:
  void sceneOrder() override { inSceneOnTop = false; }
  void animate() override;
};
class TransitionFadeBL : public TransitionKind<TransitionFadeBL, TransitionFadeTR> {
 public:
  ActionInterval* actionWithSize(const Size& size) override;
};
class TransitionFadeUp : public TransitionKind<TransitionFadeUp, TransitionFadeTR> {
 public:
  ActionInterval* actionWithSize(const Size& size) override;
};
class TransitionFadeDown : public TransitionKind<TransitionFadeDown, TransitionFadeTR> {
 public:
  ActionInterval* actionWithSize(const Size& size) override;
};

// ---- The old scene flies apart in three stripes, and the new one together ----

class TransitionSplitCols : public TransitionKind<TransitionSplitCols, GridTransition>, public TransitionEaseScene {
 public:
  virtual ActionInterval* action();
  ActionInterval* easeActionWithAction(ActionInterval* action) override;

 protected:
  void animate() override;
};
class TransitionSplitRows : public TransitionKind<TransitionSplitRows, TransitionSplitCols> {
 public:
  ActionInterval* action() override;
};

// ---- The old scene curls away like a page; backwards, the new one is laid down ----

class TransitionPageTurn : public GridTransition {
 public:
  static TransitionPageTurn* create(float duration, Scene* scene, bool backwards);
  bool initWithDuration(float duration, Scene* scene, bool backwards);
  ActionInterval* actionWithSize(const Size& size);

 protected:
  void sceneOrder() override { inSceneOnTop = backwards; }
  void animate() override;

 private:
  bool backwards = false;
};

}  // namespace engine
