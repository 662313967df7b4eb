#include "engine/scene/offscreen/GridMesh.h"

#include "engine/foundation/base/log.h"
#include "engine/renderer/gl/GLProgram.h"
#include "engine/renderer/gl/GLProgramCache.h"
#include "engine/renderer/gl/drawVertices.h"
#include "engine/renderer/texture/Texture2D.h"

namespace engine {

bool GridMesh::start(std::int64_t points) {
  for (auto* list : {&vertices, &originals}) list->clear();
  texCoords.clear();
  indices.clear();
  columns = rows = 0;
  if (!texture) return false;
  if (points > 65536) {
    log("Grid: expected 65536 points or less, got %lld", static_cast<long long>(points));
    return false;
  }
  columns = toInt(gridSize.width);
  rows = toInt(gridSize.height);
  return columns > 0 && rows > 0;
}

void GridMesh::finish() {
  const Size& content = texture->getContentSizeInPixels();
  const float unitX = content.width / float(texture->getPixelsWide()) / covered.width;
  const float unitY = content.height / float(texture->getPixelsHigh()) / covered.height;
  for (const Vec3& point : vertices)
    texCoords.emplace_back(point.x * unitX, (textureFlipped ? covered.height - point.y : point.y) * unitY);
  originals = vertices;
}

void GridMesh::stretch(const Vec2& factors) {
  for (auto* list : {&vertices, &originals})
    for (Vec3& point : *list) point = {point.x * factors.x, point.y * factors.y, point.z};
}

void GridMesh::blit() {
  if (indices.empty()) return;
  // In the picture colours are multiplied by their alpha already.
  static const std::string program = "ShaderPositionTexture";
  drawVertices({.program = GLProgramCache::getInstance()->getGLProgram(program),
                .blend = &BlendFunc::ALPHA_PREMULTIPLIED,
                .texture = texture->getName(),
                .attributes = {{VERTEX_ATTRIB_POSITION, vertices.data()}, {VERTEX_ATTRIB_TEX_COORD, texCoords.data()}},
                .mode = GL_TRIANGLES,
                .indices = indices.data(),
                .ranges = {{0, int(indices.size())}}});
}

void GridMesh::reuse() {
  if (reuseGrid <= 0) return;
  originals = vertices;
  --reuseGrid;
}

}  // namespace engine
