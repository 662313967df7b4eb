// Grid effects that move the tiles of a picture, each on its own.
#pragma once
#include <vector>

#include "engine/actions/GridActions.h"

namespace engine {

// ---- Shaken tiles ----

class ShakyTiles3D : public Created<ShakyTiles3D, TiledGrid3DAction> {
 public:
  static ShakyTiles3D* create(float duration, const Size& gridSize, int range, bool shakeZ);
  void update(float time) override;

 protected:
  auto fields() { return std::tie(duration, gridSize, range, shakeZ); }
  int range = 0;
  bool shakeZ = false;
};

// Shakes them once; they stay as they fell.
class ShatteredTiles3D : public Created<ShatteredTiles3D, ShakyTiles3D> {
 public:
  static ShatteredTiles3D* create(float duration, const Size& gridSize, int range, bool shatterZ);
  void update(float time) override;

 protected:
  auto fields() { return std::tie(duration, gridSize, range, shakeZ); }

 private:
  WeakPtr<GridBase> shattered;
};

// ---- Tiles in random order ----

// A seed other than -1 gives the same order each time.
class RandomTilesAction : public TiledGrid3DAction {
 public:
  void startWithTarget(Node* node) override;

 protected:
  Vec2 placeOf(int tile) const;  // the grid position of the tile with this number
  int seed = -1;
  std::vector<int> order;  // tile numbers; empty until started
};

// Each tile slides to another one's place.
class ShuffleTiles : public Created<ShuffleTiles, RandomTilesAction> {
 public:
  static ShuffleTiles* create(float duration, const Size& gridSize, int seed);
  Size getDelta(const Size& position) const;  // the way of a tile, in tiles
  void update(float time) override;

 protected:
  auto fields() { return std::tie(duration, gridSize, seed); }
};

class TurnOffTiles : public Created<TurnOffTiles, RandomTilesAction> {
 public:
  static TurnOffTiles* create(float duration, const Size& gridSize, int seed = 0);
  void update(float time) override;

 protected:
  auto fields() { return std::tie(duration, gridSize, seed); }
};

// ---- Tiles that shrink away, beginning at one side ----

class FadeOutTRTiles : public Created<FadeOutTRTiles, TiledGrid3DAction> {
 public:
  static FadeOutTRTiles* create(float duration, const Size& gridSize);
  virtual float testFunc(const Size& position, float time) const;  // 0: gone, below 1: shrinking, 1 and above: whole
  virtual void transformTile(const Vec2& position, float distance);
  void update(float time) override;

 protected:
  auto fields() { return std::tie(duration, gridSize); }
  void shrink(const Vec2& position, const Vec2& border);
};

class FadeOutBLTiles : public Created<FadeOutBLTiles, FadeOutTRTiles> {
 public:
  static FadeOutBLTiles* create(float duration, const Size& gridSize);
  float testFunc(const Size& position, float time) const override;

 protected:
  auto fields() { return std::tie(duration, gridSize); }
};

class FadeOutUpTiles : public Created<FadeOutUpTiles, FadeOutTRTiles> {
 public:
  static FadeOutUpTiles* create(float duration, const Size& gridSize);
  float testFunc(const Size& position, float time) const override;
  void transformTile(const Vec2& position, float distance) override;

 protected:
  auto fields() { return std::tie(duration, gridSize); }
};

class FadeOutDownTiles : public Created<FadeOutDownTiles, FadeOutUpTiles> {
 public:
  static FadeOutDownTiles* create(float duration, const Size& gridSize);
  float testFunc(const Size& position, float time) const override;

 protected:
  auto fields() { return std::tie(duration, gridSize); }
};

// ---- Tiles that come and go in depth ----

class WavesTiles3D : public Created<WavesTiles3D, Swinging<TiledGrid3DAction>> {
 public:
  static WavesTiles3D* create(float duration, const Size& gridSize, unsigned waves, float amplitude);
  void update(float time) override;

 protected:
  auto fields() { return std::tie(duration, gridSize, waves, amplitude); }
};

class JumpTiles3D : public Created<JumpTiles3D, Swinging<TiledGrid3DAction>> {
 public:
  static JumpTiles3D* create(float duration, const Size& gridSize, unsigned jumps, float amplitude);
  void update(float time) override;

 protected:
  auto fields() { return std::tie(duration, gridSize, waves, amplitude); }
};

// ---- Stripes that leave the window on alternate sides ----

class SplitRows : public Created<SplitRows, TiledGrid3DAction> {
 public:
  static SplitRows* create(float duration, unsigned rows);
  void startWithTarget(Node* node) override;
  void update(float time) override;

 protected:
  auto fields() { return std::tie(duration, gridSize); }

 private:
  float way = 0;
};

class SplitCols : public Created<SplitCols, TiledGrid3DAction> {
 public:
  static SplitCols* create(float duration, unsigned cols);
  void startWithTarget(Node* node) override;
  void update(float time) override;

 protected:
  auto fields() { return std::tie(duration, gridSize); }

 private:
  float way = 0;
};

}  // namespace engine
