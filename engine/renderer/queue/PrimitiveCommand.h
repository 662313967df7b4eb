// Draws a Primitive: geometry that stays in GL buffers.
#pragma once
#include "engine/foundation/base/RefPtr.h"
#include "engine/foundation/math/Color.h"
#include "engine/foundation/math/Mat4.h"
#include "engine/renderer/queue/RenderCommand.h"

namespace engine {

class GLProgramState;
class Primitive;

class PrimitiveCommand : public RenderCommand {
 public:
  PrimitiveCommand();
  PrimitiveCommand(const PrimitiveCommand& other);
  ~PrimitiveCommand() override;
  void init(float globalOrder, unsigned textureName, GLProgramState* state, const BlendFunc& blend,
            Primitive* primitive, const Mat4& modelView);
  void execute() override;

 protected:
  std::unique_ptr<RenderCommand> copy() const override;

 private:
  unsigned textureName = 0;
  RefPtr<GLProgramState> state;
  BlendFunc blend = BlendFunc::DISABLE;
  RefPtr<Primitive> primitive;
  Mat4 modelView;
};

}  // namespace engine
