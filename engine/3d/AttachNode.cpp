#include "engine/3d/AttachNode.h"

#include "engine/3d/Skeleton3D.h"
#include "engine/foundation/base/make.h"

namespace engine {

AttachNode* AttachNode::create(Bone3D* bone, Skeleton3D* skeleton) {
  if (!bone) return nullptr;
  auto* node = autoreleased(new AttachNode);
  node->bone = bone;
  node->skeleton = skeleton;
  return node;
}

AttachNode::AttachNode() = default;
AttachNode::~AttachNode() = default;

Mat4 AttachNode::getNodeToWorldTransform() const {
  return transform(parent ? parent->getNodeToWorldTransform() * bone->getWorldMatrix() : bone->getWorldMatrix());
}

AffineTransform AttachNode::getNodeToWorldAffineTransform() const {
  AffineTransform result;
  Mat4ToAffineTransform(getNodeToWorldTransform(), &result);
  return result;
}

void AttachNode::visit(Renderer* renderer, const Mat4& parentTransform, unsigned) {
  // Nobody tells when a bone has moved. The flags place the children anew, and reach those that rest.
  visitTree(renderer, parentTransform * bone->getWorldMatrix(), TRANSFORM_CHANGED | SIZE_CHANGED);
}

}  // namespace engine
