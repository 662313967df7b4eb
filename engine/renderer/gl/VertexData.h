// Which vertex buffer feeds which attribute of a Primitive.
#pragma once
#include <map>

#include "engine/foundation/base/Ref.h"
#include "engine/foundation/base/RefPtr.h"

namespace engine {

class VertexBuffer;

struct VertexStreamAttribute {
  bool normalize = false;
  int offset = 0;     // bytes from the start of a vertex
  int semantic = 0;   // VERTEX_ATTRIB_…
  unsigned type = 0;  // GL type of a component
  int size = 0;       // components
};

class VertexData : public Ref {
 public:
  static VertexData* create();
  ~VertexData() override;
  bool init() { return true; }

  bool setStream(VertexBuffer* buffer, const VertexStreamAttribute& stream);  // in place of one of the same semantic
  void use();

 private:
  struct Stream {
    RefPtr<VertexBuffer> buffer;
    VertexStreamAttribute attribute;
  };
  std::map<int, Stream> streams;  // by semantic
};

}  // namespace engine
