// Textured quads of a node that keeps them: particles, labels. Adding the command copies them, transformed, so they may
// change at once afterwards. Sprites write their quads into the queue itself: Renderer::addQuads.
#pragma once
#include <cstddef>

#include "engine/foundation/math/Color.h"
#include "engine/foundation/math/Mat4.h"
#include "engine/renderer/queue/RenderCommand.h"

namespace engine {

class GLProgramState;
struct PositionColorTexQuad;

class QuadCommand : public RenderCommand {
 public:
  QuadCommand() : RenderCommand(Type::QUAD) {}
  void init(float globalOrder, unsigned textureName, GLProgramState* state, const BlendFunc& blend,
            const PositionColorTexQuad* quads, std::ptrdiff_t count, const Mat4& modelView);

 protected:
  std::unique_ptr<RenderCommand> copy() const override { return std::make_unique<QuadCommand>(*this); }

 private:
  friend class RenderFrame;
  unsigned textureName = 0;
  GLProgramState* state = nullptr;
  BlendFunc blend = BlendFunc::DISABLE;
  const PositionColorTexQuad* quads = nullptr;
  std::ptrdiff_t count = 0;
  Mat4 modelView;
};

}  // namespace engine
