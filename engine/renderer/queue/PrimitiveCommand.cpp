#include "engine/renderer/queue/PrimitiveCommand.h"

#include "engine/director/Director.h"
#include "engine/renderer/gl/GLProgramState.h"
#include "engine/renderer/gl/GLStateCache.h"
#include "engine/renderer/gl/Primitive.h"
#include "engine/renderer/queue/Renderer.h"

namespace engine {

PrimitiveCommand::PrimitiveCommand() : RenderCommand(Type::PRIMITIVE) {}
PrimitiveCommand::PrimitiveCommand(const PrimitiveCommand& other) = default;
PrimitiveCommand::~PrimitiveCommand() = default;
std::unique_ptr<RenderCommand> PrimitiveCommand::copy() const { return std::make_unique<PrimitiveCommand>(*this); }

void PrimitiveCommand::init(float globalOrder, unsigned newTextureName, GLProgramState* newState,
                            const BlendFunc& newBlend, Primitive* newPrimitive, const Mat4& newModelView) {
  start(globalOrder);
  textureName = newTextureName;
  state = newState;
  blend = newBlend;
  primitive = newPrimitive;
  modelView = newModelView;
}

void PrimitiveCommand::execute() {
  if (!state || !primitive) return;
  GL::bindTexture2D(textureName);
  GL::blendFunc(blend.src, blend.dst);
  state->apply(modelView);
  primitive->draw();
  auto renderer = Director::getInstance()->getRenderer();
  renderer->addBatchCount(1);
  renderer->addVertexCount(primitive->getCount());
}

}  // namespace engine
