// Which vertex buffer feeds which attribute of a Primitive or a mesh.
#pragma once
#include <map>
#include <string_view>

#include "engine/foundation/base/Ref.h"
#include "engine/foundation/base/RefPtr.h"

namespace engine {

class VertexBuffer;

// What programs call the attributes, by semantic.
inline constexpr const char* vertexAttribNames[] = {"a_position",  "a_color",       "a_texCoord",
                                                    "a_texCoord1", "a_texCoord2",   "a_texCoord3",
                                                    "a_normal",    "a_blendWeight", "a_blendIndex"};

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
  // Points one attribute of a program at the stream that its name stands for, and leaves that stream's buffer bound.
  // False when there is none.
  bool point(std::string_view name, unsigned location) const;

 private:
  struct Stream {
    RefPtr<VertexBuffer> buffer;
    VertexStreamAttribute attribute;
    void point(unsigned location) const;
  };
  std::map<int, Stream> streams;  // by semantic
};

}  // namespace engine
