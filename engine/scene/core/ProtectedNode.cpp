#include "engine/scene/core/ProtectedNode.h"

#include "engine/foundation/base/make.h"

namespace engine {

ProtectedNode* ProtectedNode::create() { return make<ProtectedNode>(); }

ProtectedNode::~ProtectedNode() {
  for (Node* child : protectedChildren.all())
    if (child->getParent() == this) child->setParent(nullptr);
}

// ---- Protected children ----

void ProtectedNode::addProtectedChild(Node* child) {
  if (child) addProtectedChild(child, child->getLocalZOrder(), child->getTag());
}

void ProtectedNode::addProtectedChild(Node* child, int order) {
  if (child) addProtectedChild(child, order, child->getTag());
}

void ProtectedNode::addProtectedChild(Node* child, int order, int childTag) {
  if (!child) return;
  child->setTag(childTag);                                // before its handlers hear of anything
  if (cameraMask != 1) child->setCameraMask(cameraMask);  // a part made later shows where the others do
  attach(protectedChildren, child, order);
}

Node* ProtectedNode::getProtectedChildByTag(int wanted) const {
  for (Node* child : protectedChildren.all())
    if (child->getTag() == wanted) return child;
  return nullptr;
}

void ProtectedNode::removeProtectedChild(Node* child, bool cleanup) {
  if (protectedChildren.contains(child)) detach(protectedChildren, child, cleanup);
}

void ProtectedNode::removeProtectedChildByTag(int wanted, bool cleanup) {
  removeProtectedChild(getProtectedChildByTag(wanted), cleanup);
}

void ProtectedNode::removeAllProtectedChildrenWithCleanup(bool cleanup) {
  RefPtr<Node> self(this);
  protectedChildren.walk([&](Node* child) { removeProtectedChild(child, cleanup); });
}

void ProtectedNode::reorderProtectedChild(Node* child, int order) {
  if (protectedChildren.contains(child)) reorderChild(child, order);
}

void ProtectedNode::giveAway(Node* child) {
  protectedChildren.contains(child) ? removeProtectedChild(child, false) : Node::giveAway(child);
}

// ---- Drawing ----

void ProtectedNode::visit(Renderer* renderer, const Mat4& parentTransform, unsigned parentFlags) {
  // What a camera does not draw, it does not draw parts of either.
  if (isVisitableByVisitingCamera())
    Node::visit(renderer, parentTransform, parentFlags);
  else if (visible)
    processParentFlags(parentTransform, parentFlags);
}

}  // namespace engine
