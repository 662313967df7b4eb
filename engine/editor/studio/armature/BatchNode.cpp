#include "engine/editor/studio/armature/BatchNode.h"

#include "engine/editor/studio/armature/Armature.h"
#include "engine/foundation/base/make.h"
#include "engine/renderer/gl/GLProgramState.h"
#include "engine/renderer/queue/Renderer.h"

using namespace engine;

namespace studio {

BatchNode* BatchNode::create() { return make<BatchNode>(); }

bool BatchNode::init() {
  setGLProgramState(GLProgramState::getOrCreateWithGLProgramName("ShaderPositionTextureColor"));
  return Node::init();
}

bool BatchNode::childAdded(Node* child) {
  if (auto* armature = dynamic_cast<Armature*>(child)) armature->setBatchNode(this);
  return true;
}

void BatchNode::childRemoved(Node* child) {
  if (auto* armature = dynamic_cast<Armature*>(child)) armature->setBatchNode(nullptr);
}

void BatchNode::visit(Renderer* renderer, const Mat4& parentTransform, unsigned parentFlags) {
  if (!visible) return rest(typeid(BatchNode));
  visitAlone(renderer, parentTransform, parentFlags);
}

void BatchNode::draw(Renderer* renderer, const Mat4& transform, unsigned flags) {
  sortAllChildren();
  children.closeManyGaps();
  bool inGroup = false;
  for (std::ptrdiff_t place = 0; place < children.places(); ++place) {
    Node* child = children.at(place);
    if (!child) continue;
    const bool isArmature = dynamic_cast<Armature*>(child);
    if (isArmature && !inGroup) {
      groupCommand.init(globalZOrder);
      renderer->addCommand(&groupCommand);
      renderer->pushGroup(groupCommand.getQueueId());
    } else if (!isArmature && inGroup) {
      renderer->popGroup();
    }
    inGroup = isArmature;
    child->visit(renderer, transform, flags);
  }
  if (inGroup) renderer->popGroup();
}

}  // namespace studio
