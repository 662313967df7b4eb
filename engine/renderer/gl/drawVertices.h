// Draws vertices that stand in memory, at once: call it from a CustomCommand's function. It counts itself in the
// statistics.
//   drawVertices({.program = program, .modelView = &transform, .blend = &blend, .texture = texture->getName(),
//                 .attributes = {{VERTEX_ATTRIB_POSITION, points}, {VERTEX_ATTRIB_TEX_COORD, corners}},
//                 .mode = GL_TRIANGLE_STRIP, .ranges = {{0, count}}});
// Uniforms of your own are set on the program before. Vertices that seldom change are better off in a VertexStream.
#pragma once
#include <cstdint>
#include <initializer_list>

#include "engine/foundation/math/Color.h"
#include "engine/foundation/math/Mat4.h"
#include "engine/foundation/math/Vec2.h"
#include "engine/foundation/math/Vertex.h"
#include "engine/renderer/gl/gl.h"

namespace engine {

class GLProgram;

// Where one attribute's first value stands, and the bytes to the next one (0: they stand side by side).
struct VertexAttribute {
  VertexAttribute(unsigned index, const Vec2* first, int stride = 0) : VertexAttribute(index, first, 2, stride) {}
  VertexAttribute(unsigned index, const Vec3* first, int stride = 0) : VertexAttribute(index, first, 3, stride) {}
  VertexAttribute(unsigned index, const Tex2F* first, int stride = 0) : VertexAttribute(index, first, 2, stride) {}
  VertexAttribute(unsigned index, const Color4F* first, int stride = 0) : VertexAttribute(index, first, 4, stride) {}
  VertexAttribute(unsigned index, const float* first, int components, int stride)
      : VertexAttribute(index, static_cast<const void*>(first), components, stride) {}
  VertexAttribute(unsigned index, const Color4B* first, int stride = 0)
      : VertexAttribute(index, first, 4, stride, GL_UNSIGNED_BYTE) {}

  unsigned index;
  int components;
  unsigned type;  // bytes stand for 0 to 1
  int stride;
  const void* first;

 private:
  VertexAttribute(unsigned index, const void* first, int components, int stride, unsigned type = GL_FLOAT)
      : index(index), components(components), type(type), stride(stride), first(first) {}
};

struct VertexRange {
  int first, count;  // in vertices, or in indices when there are any
};

struct VertexDrawing {
  GLProgram* program;
  const Mat4* modelView = nullptr;   // null: the director's
  const BlendFunc* blend = nullptr;  // null: as it is
  unsigned texture = 0;              // 0: as it is
  std::initializer_list<VertexAttribute> attributes;
  unsigned mode;
  const std::uint16_t* indices = nullptr;
  std::initializer_list<VertexRange> ranges;  // one draw call each; empty ones are left out
};
void drawVertices(const VertexDrawing& drawing);

}  // namespace engine
