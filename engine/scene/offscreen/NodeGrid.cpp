#include "engine/scene/offscreen/NodeGrid.h"

#include "engine/director/Director.h"
#include "engine/foundation/base/make.h"
#include "engine/renderer/queue/Renderer.h"
#include "engine/scene/offscreen/GridBase.h"

namespace engine {

NodeGrid* NodeGrid::create() { return make<NodeGrid>(); }
NodeGrid::NodeGrid() = default;
NodeGrid::~NodeGrid() = default;

void NodeGrid::setTarget(Node* node) { target = node; }
void NodeGrid::setGrid(GridBase* value) { grid = value; }

void NodeGrid::visit(Renderer* renderer, const Mat4& parentTransform, unsigned parentFlags) {
  if (!visible || visiting) return;
  visiting = true;
  drawn = grid && grid->isActive() ? grid : nullptr;
  unsigned flags = processParentFlags(parentTransform, parentFlags);

  group.init(globalZOrder);
  renderer->addCommand(&group);
  renderer->pushGroup(group.getQueueId());
  if (drawn) {
    beginCommand.init(GroupCommand::FIRST);
    beginCommand.func = [this] { drawn->beforeDraw(); };
    renderer->addCommand(&beginCommand);
  }
  if (target) target->visit(renderer, modelViewTransform, flags);
  Node::visit(renderer, parentTransform, flags);
  if (drawn) {
    endCommand.init(GroupCommand::LAST);
    endCommand.func = [this] { drawn->afterDraw(this); };
    renderer->addCommand(&endCommand);
  }
  renderer->popGroup();
  visiting = false;
}

}  // namespace engine
