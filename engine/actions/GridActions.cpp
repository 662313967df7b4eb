#include "engine/actions/GridActions.h"

#include <cstdlib>

#include "engine/actions/CompositeActions.h"
#include "engine/foundation/base/numbers.h"
#include "engine/scene/offscreen/NodeGrid.h"

namespace engine {

namespace {

GridBase* gridOf(Node* node) {
  auto nodeGrid = checked<NodeGrid>(node);
  return nodeGrid ? nodeGrid->getGrid() : nullptr;
}

}  // namespace

// ---- GridAction ----

FiniteTimeAction* GridAction::reverse() const { return ReverseTime::create(this); }

void GridAction::startWithTarget(Node* node) {
  ActionInterval::startWithTarget(node);
  started = nullptr;
  auto nodeGrid = checked<NodeGrid>(node);
  if (!nodeGrid) return;

  GridBase* old = nodeGrid->getGrid();
  if (old && old->getReuseGrid() > 0 && old->isActive() && accepts(old) && old->getGridSize() == gridSize) {
    old->reuse();
    started = old;
    return;
  }
  GridBase* fresh = getGrid();
  if (!fresh) return;
  if (old && old->isActive()) old->setActive(false);
  nodeGrid->setGrid(fresh);
  fresh->setActive(true);
  started = fresh;
}

GridBase* GridAction::current() const {
  GridBase* grid = started;
  return grid && gridOf(target) == grid ? grid : nullptr;
}

// ---- Vertices and tiles ----

Vec3 Grid3DAction::getOriginalVertex(const Vec2& position) const {
  auto grid = static_cast<Grid3D*>(current());
  return grid ? grid->getOriginalVertex(position) : Vec3();
}

void Grid3DAction::setVertex(const Vec2& position, const Vec3& vertex) {
  if (auto grid = static_cast<Grid3D*>(current())) grid->setVertex(position, vertex);
}

TileQuad TiledGrid3DAction::getOriginalTile(const Vec2& position) const {
  auto grid = static_cast<TiledGrid3D*>(current());
  return grid ? grid->getOriginalTile(position) : TileQuad();
}

void TiledGrid3DAction::setTile(const Vec2& position, const TileQuad& tile) {
  if (auto grid = static_cast<TiledGrid3D*>(current())) grid->setTile(position, tile);
}

Vec2 TiledGrid3DAction::getStep() const {
  GridBase* grid = current();
  return grid ? grid->getStep() : Vec2();
}

float randomOffset(int range) { return range ? float(std::rand() % (2 * std::int64_t(range)) - range) : 0; }

// ---- Between effects ----

void StopGrid::startWithTarget(Node* node) {
  ActionInstant::startWithTarget(node);
  GridBase* grid = gridOf(node);
  if (grid && grid->isActive()) grid->setActive(false);
}

void ReuseGrid::startWithTarget(Node* node) {
  ActionInstant::startWithTarget(node);
  GridBase* grid = gridOf(node);
  if (grid && grid->isActive()) grid->setReuseGrid(toInt(double(grid->getReuseGrid()) + times));
}

}  // namespace engine
