#include "engine/renderer/queue/TrianglesCommand.h"

namespace engine {

void TrianglesCommand::init(float globalOrder, unsigned newTextureName, GLProgramState* newState,
                            const BlendFunc& newBlend, const Triangles& newTriangles, const Mat4& newModelView) {
  start(globalOrder);
  textureName = newTextureName;
  state = newState;
  blend = newBlend;
  triangles = newTriangles;
  modelView = newModelView;
}

}  // namespace engine
