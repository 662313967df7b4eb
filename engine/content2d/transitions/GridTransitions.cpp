/*
 * Plays grid effects on a scene that is drawn through a NodeGrid. Each animate() builds its effect
 * and hands it to playOnGrid(), which creates the grid, aims it at one scene and starts the
 * action. While the grid exists, draw() shows the flat scene and then the grid over it;
 * completeTransition() drops the grid, and drawing goes back to the base class.
 */
#include "engine/content2d/transitions/GridTransitions.h"

#include "engine/actions/CompositeActions.h"
#include "engine/actions/EaseActions.h"
#include "engine/actions/InstantActions.h"
#include "engine/actions/TileGridEffects.h"
#include "engine/actions/VertexGridEffects.h"
#include "engine/scene/offscreen/NodeGrid.h"

namespace engine {

// ---- GridTransition ----

GridTransition::GridTransition() = default;
// Defined here because the header only declares NodeGrid, and releasing the RefPtr needs the full
// type.
GridTransition::~GridTransition() = default;

void GridTransition::playOnGrid(Scene* torn, Scene* flatScene, FiniteTimeAction* effect) {
  grid = NodeGrid::create();
  grid->setTarget(torn);
  flat = flatScene;
  play(TargetedAction::create(grid, effect));
}

void GridTransition::completeTransition() {
  TransitionScene::completeTransition();
  grid = nullptr;
}

void GridTransition::draw(Renderer* renderer, const Mat4& transform, unsigned flags) {
  if (!grid) return TransitionScene::draw(renderer, transform, flags);
  if (flat) flat->visit(renderer, transform, flags);
  grid->visit(renderer, transform, flags);
}

// The columns follow the window's shape and are cut to a whole number: 480 x 320 gives 18 x 12,
// and 1136 x 640 gives 21 x 12, with tiles slightly wider than high.
Size GridTransition::gridOfSquares() const { return {float(int(12 * contentSize.width / contentSize.height)), 12}; }

// ---- Vanishing tiles ----

void TransitionTurnOffTiles::animate() {
  playOnGrid(outScene, inScene, easeActionWithAction(TurnOffTiles::create(duration, gridOfSquares())));
}

void TransitionFadeTR::animate() {
  playOnGrid(outScene, inScene, easeActionWithAction(actionWithSize(gridOfSquares())));
}

ActionInterval* TransitionFadeTR::actionWithSize(const Size& size) { return FadeOutTRTiles::create(duration, size); }
ActionInterval* TransitionFadeBL::actionWithSize(const Size& size) { return FadeOutBLTiles::create(duration, size); }
ActionInterval* TransitionFadeUp::actionWithSize(const Size& size) { return FadeOutUpTiles::create(duration, size); }
ActionInterval* TransitionFadeDown::actionWithSize(const Size& size) {
  return FadeOutDownTiles::create(duration, size);
}

// ---- Stripes ----

void TransitionSplitCols::animate() {
  ActionInterval* split = action();
  // The grid doesn't exist yet when this sequence is built; the callback reads the field only when
  // it runs, after playOnGrid() has set it. Halfway through, it swaps the scene in the grid, so
  // the reversed split puts the new scene together.
  auto* both = Sequence::create(split, CallFunc::create([this] { grid->setTarget(inScene); }), split->reverse());
  playOnGrid(outScene, nullptr, easeActionWithAction(both));
}

ActionInterval* TransitionSplitCols::action() { return SplitCols::create(duration / 2, 3); }
ActionInterval* TransitionSplitRows::action() { return SplitRows::create(duration / 2, 3); }

ActionInterval* TransitionSplitCols::easeActionWithAction(ActionInterval* action) {
  return EaseInOut::create(action, 3);
}

// ---- TransitionPageTurn ----

TransitionPageTurn* TransitionPageTurn::create(float duration, Scene* scene, bool backwards) {
  return make<TransitionPageTurn, &TransitionPageTurn::initWithDuration>(duration, scene, backwards);
}

bool TransitionPageTurn::initWithDuration(float duration, Scene* scene, bool value) {
  // Stored before the base class is initialized, because sceneOrder() reads it.
  backwards = value;
  return TransitionScene::initWithDuration(duration, scene);
}

void TransitionPageTurn::animate() {
  bool wide = contentSize.width > contentSize.height;
  // The longer side gets the 16 cells; a square window counts as tall.
  ActionInterval* effect = actionWithSize(wide ? Size(16, 12) : Size(12, 16));
  if (!backwards) return playOnGrid(outScene, inScene, effect);
  playOnGrid(inScene, outScene, Sequence::create(Show::create(), effect));
  // Must come after playOnGrid(), which creates the grid. Show, the first step of the sequence,
  // makes it visible again.
  grid->setVisible(false);  // until the page is rolled up
}

ActionInterval* TransitionPageTurn::actionWithSize(const Size& size) {
  auto* turn = PageTurn3D::create(duration, size);
  if (backwards) return ReverseTime::create(turn);
  return turn;
}

}  // namespace engine
