// A node that a script draws, with the table `gl`: its handler of kind GL_NODE_DRAW gets the model-view matrix and the
// flags of the visit, each time the renderer comes to the node.
#pragma once
#include "engine/renderer/queue/CustomCommand.h"
#include "engine/scene/core/Node.h"

namespace engine {

class GLNode : public Node {
 public:
  static GLNode* create();
  using Node::draw;
  void draw(Renderer* renderer, const Mat4& transform, unsigned flags) override;

 private:
  void runDrawHandler(const Mat4& transform, unsigned flags);
  CustomCommand drawCommand;
};

}  // namespace engine
