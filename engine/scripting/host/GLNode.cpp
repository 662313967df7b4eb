#include "engine/scripting/host/GLNode.h"

#include "engine/foundation/base/RefPtr.h"
#include "engine/foundation/base/make.h"
#include "engine/renderer/queue/Renderer.h"
#include "engine/scripting/host/ScriptHandlerMgr.h"

namespace engine {

GLNode* GLNode::create() { return make<GLNode>(); }

void GLNode::draw(Renderer* renderer, const Mat4& transform, unsigned flags) {
  drawCommand.init(getGlobalZOrder());
  drawCommand.func = [this, transform, flags] { runDrawHandler(transform, flags); };
  renderer->addCommand(&drawCommand);
}

void GLNode::runDrawHandler(const Mat4& transform, unsigned flags) {
  RefPtr<GLNode> self(this);  // the script may take the node out of the scene
  ScriptHandlerMgr::getInstance()->call(this, HandlerType::GL_NODE_DRAW, transform, int(flags));
}

}  // namespace engine
