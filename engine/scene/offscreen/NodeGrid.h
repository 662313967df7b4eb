// Shows its children, and a target that is no child, through a grid while one is set and active: for grid actions.
#pragma once
#include "engine/renderer/queue/CustomCommand.h"
#include "engine/renderer/queue/GroupCommand.h"
#include "engine/scene/core/Node.h"

namespace engine {

class GridBase;

class NodeGrid : public Node {
 public:
  static NodeGrid* create();
  NodeGrid();
  ~NodeGrid() override;
  void setTarget(Node* node);  // drawn before the children
  GridBase* getGrid() const { return grid; }
  void setGrid(GridBase* value);

  using Node::visit;
  void visit(Renderer* renderer, const Mat4& parentTransform, unsigned parentFlags) override;

 private:
  RefPtr<Node> target;
  RefPtr<GridBase> grid;
  bool visiting = false;  // the target may hold this very grid
  GroupCommand group;
  CustomCommand beginCommand, endCommand;
};

}  // namespace engine
