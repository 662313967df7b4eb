// Actions that bend the picture of a NodeGrid: the bases of the effects in VertexGridEffects.h and TileGridEffects.h,
// and the two actions between effects. Without a NodeGrid, or once it got another grid, an effect does nothing. The
// last shape stays until StopGrid runs or another effect starts.
#pragma once
#include "engine/actions/Created.h"
#include "engine/foundation/math/Geometry.h"
#include "engine/foundation/math/angles.h"
#include "engine/scene/core/ActionInstant.h"
#include "engine/scene/offscreen/Grid3D.h"
#include "engine/scene/offscreen/TiledGrid3D.h"

namespace engine {

class Node;

class GridAction : public ActionInterval {
 public:
  virtual GridBase* getGrid() const { return nullptr; }  // a new one, of the kind and size that the effect needs
  FiniteTimeAction* reverse() const override;
  void startWithTarget(Node* node) override;

 protected:
  virtual bool accepts(GridBase* grid) const = 0;  // whether its kind is that of getGrid()
  GridBase* current() const;                       // the grid that the effect started with, as long as the node has it
  Size gridSize;

 private:
  WeakPtr<GridBase> started;
};

class Grid3DAction : public GridAction {
 public:
  GridBase* getGrid() const override { return Grid3D::create(gridSize); }
  Vec3 getOriginalVertex(const Vec2& position) const;
  void setVertex(const Vec2& position, const Vec3& vertex);

 protected:
  bool accepts(GridBase* grid) const override { return checked<Grid3D>(grid); }

  // move(vertex, column, row) gets each vertex as it was and leaves it as it shall be.
  template <class Move>
  void eachVertex(Move move) {
    auto grid = static_cast<Grid3D*>(current());
    if (!grid) return;
    for (int i = 0; i <= int(gridSize.width); ++i) {
      for (int j = 0; j <= int(gridSize.height); ++j) {
        Vec2 position{float(i), float(j)};
        Vec3 vertex = grid->getOriginalVertex(position);
        move(vertex, i, j);
        grid->setVertex(position, vertex);
      }
    }
  }
};

class TiledGrid3DAction : public GridAction {
 public:
  GridBase* getGrid() const override { return TiledGrid3D::create(gridSize); }
  TileQuad getOriginalTile(const Vec2& position) const;
  void setTile(const Vec2& position, const TileQuad& tile);
  void turnOnTile(const Vec2& position) { setTile(position, getOriginalTile(position)); }
  void turnOffTile(const Vec2& position) { setTile(position, {}); }

 protected:
  bool accepts(GridBase* grid) const override { return checked<TiledGrid3D>(grid); }
  Vec2 getStep() const;  // the size of a tile

  // move(tile, column, row), as in eachVertex.
  template <class Move>
  void eachTile(Move move) {
    auto grid = static_cast<TiledGrid3D*>(current());
    if (!grid) return;
    for (int i = 0; i < int(gridSize.width); ++i) {
      for (int j = 0; j < int(gridSize.height); ++j) {
        Vec2 position{float(i), float(j)};
        TileQuad tile = grid->getOriginalTile(position);
        move(tile, i, j);
        grid->setTile(position, tile);
      }
    }
  }
};

// An effect that swings: how far, and a factor to fade it in and out.
template <class Base>
class Swinging : public Base {
 public:
  float getAmplitude() const { return amplitude; }
  void setAmplitude(float value) { amplitude = value; }
  float getAmplitudeRate() const { return amplitudeRate; }
  void setAmplitudeRate(float value) { amplitudeRate = value; }

 protected:
  float reach() const { return amplitude * amplitudeRate; }
  float phase(float time) const { return 2 * pi * float(waves) * time; }
  unsigned waves = 0;
  float amplitude = 0;

 private:
  float amplitudeRate = 1;
};

// A random whole number from -range to range - 1.
float randomOffset(int range);

// Shows the node as it is again.
class StopGrid : public Created<StopGrid, ActionInstant> {
 public:
  static StopGrid* create() { return with(); }
  FiniteTimeAction* reverse() const override { return clone(); }
  void startWithTarget(Node* node) override;
};

// Lets the next effects begin with the shape that the last one left.
class ReuseGrid : public Created<ReuseGrid, ActionInstant> {
 public:
  static ReuseGrid* create(int times) { return with(times); }
  FiniteTimeAction* reverse() const override { return clone(); }
  void startWithTarget(Node* node) override;

 protected:
  auto fields() { return std::tie(times); }

 private:
  int times = 0;
};

}  // namespace engine
