#include "engine/scene/offscreen/NodeGrid.h"

#include <utility>

#include "engine/director/Director.h"
#include "engine/foundation/base/make.h"
#include "engine/renderer/queue/Renderer.h"
#include "engine/scene/core/Viewpoint.h"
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
  // The commands keep it: a script may have drawn the node in this frame already, and ended the effect since.
  const RefPtr<GridBase> drawn = grid && grid->isActive() ? grid : nullptr;
  unsigned flags = processParentFlags(parentTransform, parentFlags);

  group.init(globalZOrder);
  renderer->addCommand(&group);
  renderer->pushGroup(group.getQueueId());
  std::optional<Viewpoint> outside;
  if (drawn) {
    drawn->followWindow();
    // The camera sees what goes into the grid, and the window shows the grid.
    Viewpoint view = Viewpoint::current();
    const Mat4 planeToOuterTarget = std::exchange(view.planeToTarget, drawn->getProjection());
    outside = Viewpoint::replace(view);
    beginCommand.init(GroupCommand::FIRST);
    beginCommand.func = [drawn, planeToOuterTarget, inside = view.projectionIntoPicture()] {
      Director* director = Director::getInstance();
      director->loadMatrix(Director::MatrixStackType::PROJECTION, planeToOuterTarget);
      drawn->beforeDraw();
      director->loadMatrix(Director::MatrixStackType::PROJECTION, inside);
    };
    renderer->addCommand(&beginCommand);
  }
  if (target) target->visit(renderer, modelViewTransform, flags);
  Node::visit(renderer, parentTransform, flags);
  if (drawn) {
    endCommand.init(GroupCommand::LAST);
    endCommand.func = [this, drawn] { drawn->afterDraw(this); };
    renderer->addCommand(&endCommand);
    Viewpoint::replace(outside);
  }
  renderer->popGroup();
  visiting = false;
}

}  // namespace engine
