/*
 * Joins shared vertex and index buffers with a range, and turns them into one GL draw call. The
 * program must be in use and its uniforms set before draw, which sets up only attributes and
 * indices.
 */
#include "engine/renderer/gl/Primitive.h"

#include "engine/foundation/base/make.h"
#include "engine/renderer/gl/IndexBuffer.h"
#include "engine/renderer/gl/VertexData.h"
#include "engine/renderer/gl/gl.h"

namespace engine {

Primitive* Primitive::create(VertexData* vertices, IndexBuffer* indices, unsigned type) {
  return make<Primitive>(vertices, indices, type);
}

Primitive::~Primitive() = default;

bool Primitive::init(VertexData* newVertices, IndexBuffer* newIndices, unsigned newType) {
  if (!newVertices) return false;
  vertices = newVertices;
  indices = newIndices;
  type = newType;
  return true;
}

void Primitive::draw() {
  if (!vertices || count <= 0 || start < 0) return;
  vertices->use();
  if (indices) {
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indices->getVBO());
    // With an element buffer bound, the last argument is an offset in bytes: start 6 with 2-byte
    // indices gives 12.
    glDrawElements(type, count, indices->getSizePerIndex() == 2 ? GL_UNSIGNED_SHORT : GL_UNSIGNED_INT,
                   reinterpret_cast<const void*>(std::size_t(start) * std::size_t(indices->getSizePerIndex())));
    // Left bound, it would turn a later draw's index address into an offset.
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, 0);
  } else {
    glDrawArrays(type, start, count);
  }
}

}  // namespace engine
