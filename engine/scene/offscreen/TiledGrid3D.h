// A grid of tiles that have four corners each, so they can come apart.
#pragma once
#include "engine/scene/offscreen/GridMesh.h"

namespace engine {

struct TileQuad {
  Vec3 bottomLeft, bottomRight, topLeft, topRight;
};

class TiledGrid3D : public GridMesh {
 public:
  static TiledGrid3D* create(const Size& gridSize);
  static TiledGrid3D* create(const Size& gridSize, Texture2D* texture, bool flipped);

  // Tiles from (0, 0) to (columns - 1, rows - 1). Outside of them nothing is set and an empty tile answered.
  void setTile(const Vec2& position, const TileQuad& tile);
  TileQuad getOriginalTile(const Vec2& position) const;

  void calculateVertexPoints() override;

 private:
  int indexOf(const Vec2& position) const;  // of the first corner; -1 outside
};

}  // namespace engine
