// A GL buffer of vertex indices for a Primitive.
#pragma once
#include "engine/foundation/base/Ref.h"

namespace engine {

class IndexBuffer : public Ref {
 public:
  enum class IndexType { INDEX_TYPE_SHORT_16, INDEX_TYPE_UINT_32 };

  static IndexBuffer* create(IndexType type, int count);  // null when the count is not above 0
  ~IndexBuffer() override;
  bool init(IndexType type, int count);

  // What would lie behind the last index is left out.
  bool updateIndices(const void* indices, int count, int begin);

  IndexType getType() const { return type; }
  int getSizePerIndex() const { return type == IndexType::INDEX_TYPE_SHORT_16 ? 2 : 4; }
  int getIndexNumber() const { return indexCount; }
  unsigned getVBO() const { return buffer; }

 private:
  unsigned buffer = 0;
  IndexType type = IndexType::INDEX_TYPE_SHORT_16;
  int indexCount = 0;
};

}  // namespace engine
