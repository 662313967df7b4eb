// A GL buffer of vertices for a VertexData: filled once, drawn many times. There is no copy in memory.
#pragma once
#include "engine/foundation/base/Ref.h"

namespace engine {

class VertexBuffer : public Ref {
 public:
  static VertexBuffer* create(int sizePerVertex, int vertexCount);  // null when either is not above 0
  ~VertexBuffer() override;
  bool init(int sizePerVertex, int vertexCount);

  // What would lie behind the last vertex is left out.
  bool updateVertices(const void* vertices, int count, int begin);

  int getSizePerVertex() const { return sizePerVertex; }
  int getVertexNumber() const { return vertexCount; }
  unsigned getVBO() const { return buffer; }

 private:
  unsigned buffer = 0;
  int sizePerVertex = 0, vertexCount = 0;
};

}  // namespace engine
