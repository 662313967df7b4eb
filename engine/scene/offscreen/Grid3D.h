// A grid whose cells share their corners: waves, lenses, a page that turns.
#pragma once
#include "engine/scene/offscreen/GridMesh.h"

namespace engine {

class Grid3D : public GridMesh {
 public:
  static Grid3D* create(const Size& gridSize);
  static Grid3D* create(const Size& gridSize, Texture2D* texture, bool flipped);

  // Grid positions from (0, 0) to (columns, rows). Outside of them nothing is set and the origin answered.
  void setVertex(const Vec2& position, const Vec3& vertex);
  Vec3 getOriginalVertex(const Vec2& position) const;

  // For shapes that cover parts of themselves.
  bool getNeedDepthTestForBlit() const { return needDepthTest; }
  void setNeedDepthTestForBlit(bool value) { needDepthTest = value; }

  void beforeBlit() override;
  void afterBlit() override;
  void calculateVertexPoints() override;

 private:
  int indexOf(const Vec2& position) const;  // -1 outside
  bool needDepthTest = false;
};

}  // namespace engine
