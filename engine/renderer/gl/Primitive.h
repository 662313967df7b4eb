// Geometry in GL buffers, ready to be drawn: vertices, the way they join, and indices if there are any. A
// PrimitiveCommand draws it with a material.
#pragma once
#include "engine/foundation/base/Ref.h"
#include "engine/foundation/base/RefPtr.h"

namespace engine {

class IndexBuffer;
class VertexData;

class Primitive : public Ref {
 public:
  static Primitive* create(VertexData* vertices, IndexBuffer* indices, unsigned type);  // null without vertices
  ~Primitive() override;
  bool init(VertexData* vertices, IndexBuffer* indices, unsigned type);  // GL_TRIANGLES, …; the indices may be null

  void setStart(int value) { start = value; }  // both in indices when there are any, else in vertices
  void setCount(int value) { count = value; }
  int getStart() const { return start; }
  int getCount() const { return count; }

  void draw();

 private:
  RefPtr<VertexData> vertices;
  RefPtr<IndexBuffer> indices;
  int start = 0, count = 0;
  unsigned type = 0;
};

}  // namespace engine
