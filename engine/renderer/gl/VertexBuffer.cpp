/*
 * Reserves GL memory for a fixed number of equally large vertices and overwrites ranges of it.
 * init has to succeed first, as updates are cut to the size it stored.
 */
#include "engine/renderer/gl/VertexBuffer.h"

#include <algorithm>

#include "engine/foundation/base/make.h"
#include "engine/renderer/gl/gl.h"

namespace engine {

VertexBuffer* VertexBuffer::create(int sizePerVertex, int vertexCount) {
  return make<VertexBuffer>(sizePerVertex, vertexCount);
}

VertexBuffer::~VertexBuffer() {
  if (buffer) glDeleteBuffers(1, &buffer);
}

bool VertexBuffer::init(int newSizePerVertex, int newVertexCount) {
  if (newSizePerVertex <= 0 || newVertexCount <= 0) return false;
  sizePerVertex = newSizePerVertex;
  vertexCount = newVertexCount;
  if (!buffer) glGenBuffers(1, &buffer);
  glBindBuffer(GL_ARRAY_BUFFER, buffer);
  // The cast comes before the product, so that the size in bytes is not worked out in int. Calling
  // init again drops the old contents.
  glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(vertexCount) * sizePerVertex, nullptr, GL_STATIC_DRAW);
  glBindBuffer(GL_ARRAY_BUFFER, 0);
  return true;
}

bool VertexBuffer::updateVertices(const void* vertices, int count, int begin) {
  if (!vertices || count <= 0) return false;
  begin = std::max(begin, 0);
  if (begin >= vertexCount) return true;
  // With 50 vertices, begin 40 and count 30, the first 10 given are copied and the rest ignored.
  count = std::min(count, vertexCount - begin);
  glBindBuffer(GL_ARRAY_BUFFER, buffer);
  glBufferSubData(GL_ARRAY_BUFFER, GLintptr(begin) * sizePerVertex, GLsizeiptr(count) * sizePerVertex, vertices);
  glBindBuffer(GL_ARRAY_BUFFER, 0);
  return true;
}

}  // namespace engine
