#include "engine/scene/offscreen/Grid3D.h"

#include "engine/foundation/base/make.h"
#include "engine/renderer/gl/GLStateCache.h"
#include "engine/renderer/gl/gl.h"

namespace engine {

Grid3D* Grid3D::create(const Size& size) { return make<Grid3D, sized>(size); }
Grid3D* Grid3D::create(const Size& size, Texture2D* texture, bool flipped) {
  return make<Grid3D, sized>(size, texture, flipped);
}

void Grid3D::calculateVertexPoints() {
  if (!start((std::int64_t(toInt(gridSize.width)) + 1) * (std::int64_t(toInt(gridSize.height)) + 1))) return;
  for (int x = 0; x <= columns; ++x)
    for (int y = 0; y <= rows; ++y) vertices.emplace_back(float(x) * step.x, float(y) * step.y, 0.0f);
  for (int y = 0; y < rows; ++y) {
    for (int x = 0; x < columns; ++x) {
      int a = x * (rows + 1) + y, b = a + rows + 1;
      addCell(a, b, a + 1, b, b + 1, a + 1);
    }
  }
  finish();
}

int Grid3D::indexOf(const Vec2& position) const {
  int x = toInt(position.x), y = toInt(position.y);
  bool inside = hasShape() && x >= 0 && y >= 0 && x <= columns && y <= rows;
  return inside ? x * (rows + 1) + y : -1;
}

void Grid3D::setVertex(const Vec2& position, const Vec3& vertex) {
  int index = indexOf(position);
  if (index >= 0) vertices[std::size_t(index)] = vertex;
}

Vec3 Grid3D::getOriginalVertex(const Vec2& position) const {
  int index = indexOf(position);
  return index >= 0 ? originals[std::size_t(index)] : Vec3();
}

void Grid3D::beforeBlit() {
  if (!needDepthTest) return;
  GL::setDepthStale(true);  // the grid hides parts of itself, and all that is behind it
  GL::setEnabled(GL_DEPTH_TEST, true);
}

void Grid3D::afterBlit() {
  if (needDepthTest) GL::setEnabled(GL_DEPTH_TEST, false);
}

}  // namespace engine
