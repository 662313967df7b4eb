#include "engine/renderer/gl/VertexData.h"

#include "engine/foundation/base/make.h"
#include "engine/renderer/gl/GLStateCache.h"
#include "engine/renderer/gl/VertexBuffer.h"
#include "engine/renderer/gl/gl.h"

namespace engine {

VertexData* VertexData::create() { return make<VertexData>(); }
VertexData::~VertexData() = default;

bool VertexData::setStream(VertexBuffer* buffer, const VertexStreamAttribute& stream) {
  if (!buffer) return false;
  streams[stream.semantic] = {buffer, stream};
  return true;
}

void VertexData::use() {
  unsigned flags = 0;
  for (auto& [semantic, stream] : streams) flags |= 1u << semantic;
  GL::enableVertexAttribs(flags);
  for (auto& [semantic, stream] : streams) {
    auto& attribute = stream.attribute;
    glBindBuffer(GL_ARRAY_BUFFER, stream.buffer->getVBO());
    glVertexAttribPointer(unsigned(semantic), attribute.size, attribute.type, attribute.normalize,
                          stream.buffer->getSizePerVertex(),
                          reinterpret_cast<const void*>(std::size_t(attribute.offset)));
  }
  glBindBuffer(GL_ARRAY_BUFFER, 0);
}

}  // namespace engine
