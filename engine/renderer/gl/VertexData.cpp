/*
 * Keeps one stream per semantic and hands them to GL, either all together with the semantic as the
 * attribute location, or one by one at a location that the caller looked up by name. Streams hold
 * references to their buffers, so these outlive the caller's own.
 */
#include "engine/renderer/gl/VertexData.h"

#include <algorithm>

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
  // Semantics 0 and 2 give the mask 5. A semantic has to be from 0 to 31 to fit.
  for (auto& [semantic, stream] : streams) flags |= 1u << semantic;
  GL::enableVertexAttribs(flags);
  for (auto& [semantic, stream] : streams) stream.point(unsigned(semantic));
  glBindBuffer(GL_ARRAY_BUFFER, 0);
}

bool VertexData::point(std::string_view name, unsigned location) const {
  if (name == "a_texcoord") name = vertexAttribNames[VERTEX_ATTRIB_TEX_COORD];  // programs may spell it either way
  const auto known = std::ranges::find(vertexAttribNames, name);
  if (known == std::end(vertexAttribNames)) return false;
  // The place in vertexAttribNames is the semantic, so the order of that table must match the
  // VERTEX_ATTRIB_ values.
  const auto found = streams.find(int(known - vertexAttribNames));
  if (found == streams.end()) return false;
  found->second.point(location);
  return true;
}

void VertexData::Stream::point(unsigned location) const {
  // GL notes the bound buffer at glVertexAttribPointer, so the binding must come first.
  glBindBuffer(GL_ARRAY_BUFFER, buffer->getVBO());
  glVertexAttribPointer(location, attribute.size, attribute.type, attribute.normalize, buffer->getSizePerVertex(),
                        reinterpret_cast<const void*>(std::size_t(attribute.offset)));
}

}  // namespace engine
