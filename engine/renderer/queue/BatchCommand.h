// Draws all quads of a texture atlas in one call.
#pragma once
#include "engine/foundation/base/RefPtr.h"
#include "engine/foundation/math/Color.h"
#include "engine/foundation/math/Mat4.h"
#include "engine/renderer/queue/RenderCommand.h"

namespace engine {

class GLProgram;
class TextureAtlas;

class BatchCommand : public RenderCommand {
 public:
  // These are defined in the source file, where GLProgram and TextureAtlas can be complete types;
  // here they are only declared.
  BatchCommand();
  BatchCommand(const BatchCommand& other);
  ~BatchCommand() override;
  void init(float globalOrder, GLProgram* program, const BlendFunc& blend, TextureAtlas* atlas, const Mat4& modelView);
  void execute() override;

 protected:
  std::unique_ptr<RenderCommand> copy() const override;

 private:
  // References held from init on, so that program and atlas are still there when execute runs.
  RefPtr<GLProgram> program;
  RefPtr<TextureAtlas> atlas;
  BlendFunc blend = BlendFunc::DISABLE;
  Mat4 modelView;
};

}  // namespace engine
