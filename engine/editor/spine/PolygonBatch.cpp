/*
 * Collects triangles in two arrays, one of vertices and one of 16-bit indices into it, and hands
 * both to a single indexed draw call. `begin` sets the program and the matrix, `add` copies its
 * input and first flushes what cannot share a call with it, and the caller's last `flush` draws
 * the rest. What is gathered at one time shares one texture.
 */
#include "engine/editor/spine/PolygonBatch.h"

#include "engine/director/Director.h"
#include "engine/foundation/base/make.h"
#include "engine/renderer/gl/GLProgram.h"
#include "engine/renderer/gl/drawVertices.h"
#include "engine/renderer/queue/Renderer.h"
#include "engine/renderer/texture/Texture2D.h"

namespace spine {

using namespace engine;

PolygonBatch* PolygonBatch::createWithCapacity(std::size_t capacity) {
  return autoreleased(new PolygonBatch(capacity));
}

PolygonBatch::PolygonBatch(std::size_t capacity) : capacity(capacity) {
  vertices.reserve(capacity);
  triangles.reserve(capacity * 3);
}

void PolygonBatch::begin(GLProgram* usedProgram, const Mat4& modelView) {
  program = usedProgram;
  transform = modelView;
}

void PolygonBatch::add(const Texture2D* usedTexture, Points positions, Points texCoords,
                       std::span<const std::uint16_t> indices, const Color4B& color) {
  constexpr std::size_t mostNumbered = 65536;  // by 16 bits
  // Room is checked before anything is copied, so one mesh is never split between two calls. With
  // a capacity of 2000, 1990 gathered vertices and 12 new ones would make 2002, so the 1990 are
  // drawn first.
  if (usedTexture != texture || vertices.size() + positions.size() > std::min(capacity, mostNumbered) ||
      triangles.size() + indices.size() > capacity * 3)
    flush();
  texture = usedTexture;
  // Each mesh counts its indices from 0, so they are shifted by the vertices already gathered:
  // after 4 of them, index 2 becomes 6. This must run before the loop below, which changes
  // vertices.size().
  for (std::uint16_t index : indices) triangles.push_back(std::uint16_t(index + vertices.size()));
  for (std::size_t i = 0; i < positions.size(); ++i)
    vertices.push_back({{positions[i].x, positions[i].y}, color, {texCoords[i].x, texCoords[i].y}});
}

void PolygonBatch::flush() {
  if (program && texture && !triangles.empty()) {
    constexpr int stride = sizeof vertices[0];
    drawVertices({.program = program,
                  .modelView = &transform,
                  .texture = texture->getName(),
                  .attributes = {{VERTEX_ATTRIB_POSITION, &vertices[0].position, stride},
                                 {VERTEX_ATTRIB_COLOR, &vertices[0].color, stride},
                                 {VERTEX_ATTRIB_TEX_COORD, &vertices[0].texCoords, stride}},
                  .mode = GL_TRIANGLES,
                  .indices = triangles.data(),
                  .ranges = {{0, int(triangles.size())}}});
    // The statistics have counted the indices, and tell the vertices of a skeleton.
    Director::getInstance()->getRenderer()->addVertexCount(std::ssize(vertices) - std::ssize(triangles));
  }
  // Reached even when nothing was drawn: what was gathered without a program or a texture is
  // dropped. Clearing a vector keeps its memory for the next round.
  vertices.clear();
  triangles.clear();
}

}  // namespace spine
