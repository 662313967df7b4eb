// A parent for armatures that draws each run of them as one group, at its own global order, whatever orders their skins
// have. It is not needed for speed: armatures of one sheet that follow each other are one draw call anywhere.
#pragma once
#include "engine/renderer/queue/GroupCommand.h"
#include "engine/scene/core/Node.h"

namespace studio {

class BatchNode : public engine::Node {
 public:
  static BatchNode* create();
  bool init() override;

  using Node::visit;
  void visit(engine::Renderer* renderer, const engine::Mat4& parentTransform, unsigned parentFlags) override;
  using Node::draw;
  void draw(engine::Renderer* renderer, const engine::Mat4& transform, unsigned flags) override;

 private:
  bool childAdded(Node* child) override;
  void childRemoved(Node* child) override;

  engine::GroupCommand groupCommand;
};

}  // namespace studio
