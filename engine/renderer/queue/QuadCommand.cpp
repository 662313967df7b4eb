#include "engine/renderer/queue/QuadCommand.h"

namespace engine {

void QuadCommand::init(float globalOrder, unsigned newTextureName, GLProgramState* newState, const BlendFunc& newBlend,
                       const PositionColorTexQuad* newQuads, std::ptrdiff_t newCount, const Mat4& newModelView) {
  start(globalOrder);
  textureName = newTextureName;
  state = newState;
  blend = newBlend;
  quads = newQuads;
  count = newCount;
  modelView = newModelView;
}

}  // namespace engine
