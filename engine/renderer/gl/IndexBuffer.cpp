/*
 * Reserves GL memory for a fixed number of indices and fills it piece by piece. Updates need a
 * successful init before them, since they use its buffer, index size and count. Both leave no
 * element buffer bound.
 */
#include "engine/renderer/gl/IndexBuffer.h"

#include <algorithm>

#include "engine/foundation/base/make.h"
#include "engine/renderer/gl/GLStateCache.h"
#include "engine/renderer/gl/gl.h"

namespace engine {

IndexBuffer* IndexBuffer::create(IndexType type, int count) { return make<IndexBuffer>(type, count); }

IndexBuffer::~IndexBuffer() {
  if (buffer) glDeleteBuffers(1, &buffer);
}

// A second call keeps the buffer's name but replaces its storage, so the indices must be sent
// again.
bool IndexBuffer::init(IndexType newType, int count) {
  if (count <= 0) return false;
  type = newType;
  indexCount = count;
  if (!buffer) glGenBuffers(1, &buffer);
  GL::bindVAO(0);  // a bound array object would take the binding for its own
  glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, buffer);
  glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(indexCount) * getSizePerIndex(), nullptr, GL_STATIC_DRAW);
  glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, 0);
  return true;
}

bool IndexBuffer::updateIndices(const void* indices, int count, int begin) {
  if (!indices || count <= 0) return false;
  // A negative begin becomes 0 without skipping any input: the first index given lands in slot 0.
  begin = std::max(begin, 0);
  if (begin >= indexCount) return true;
  // With 100 indices, begin 90 and count 20, only 10 are copied.
  count = std::min(count, indexCount - begin);
  GL::bindVAO(0);
  glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, buffer);
  glBufferSubData(GL_ELEMENT_ARRAY_BUFFER, GLintptr(begin) * getSizePerIndex(), GLsizeiptr(count) * getSizePerIndex(),
                  indices);
  glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, 0);
  return true;
}

}  // namespace engine
