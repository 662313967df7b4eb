// Textured triangles of any shape. Like quads they are copied when the command is added, and neighbours of the same
// material go out in one draw call.
#pragma once
#include <cstddef>
#include <cstdint>

#include "engine/foundation/math/Color.h"
#include "engine/foundation/math/Mat4.h"
#include "engine/renderer/queue/RenderCommand.h"

namespace engine {

class GLProgramState;
struct PositionColorTexVertex;

class TrianglesCommand : public RenderCommand {
 public:
  struct Triangles {
    const PositionColorTexVertex* vertices;
    const std::uint16_t* indices;  // three for each triangle
    std::ptrdiff_t vertexCount, indexCount;
  };

  TrianglesCommand() : RenderCommand(Type::TRIANGLES) {}
  void init(float globalOrder, unsigned textureName, GLProgramState* state, const BlendFunc& blend,
            const Triangles& triangles, const Mat4& modelView);

 protected:
  std::unique_ptr<RenderCommand> copy() const override { return std::make_unique<TrianglesCommand>(*this); }

 private:
  friend class RenderFrame;
  unsigned textureName = 0;
  GLProgramState* state = nullptr;
  BlendFunc blend = BlendFunc::DISABLE;
  Triangles triangles = {};
  Mat4 modelView;
};

}  // namespace engine
