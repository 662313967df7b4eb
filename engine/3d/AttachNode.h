// A node that follows a bone: what is added to it is carried along by the animation, like a sword in a hand.
// Sprite3D::getAttachNode makes it. Its own position and turn count from the bone.
#pragma once
#include "engine/scene/core/Node.h"

namespace engine {

class Bone3D;
class Skeleton3D;

class AttachNode : public Node {
 public:
  static AttachNode* create(Bone3D* bone, Skeleton3D* skeleton = nullptr);  // null without a bone
  ~AttachNode() override;

  Mat4 getNodeToWorldTransform() const override;  // with the bone as it was drawn last
  AffineTransform getNodeToWorldAffineTransform() const override;
  using Node::visit;
  void visit(Renderer* renderer, const Mat4& parentTransform, unsigned parentFlags) override;

 private:
  AttachNode();

  RefPtr<Bone3D> bone;
  RefPtr<Skeleton3D> skeleton;  // the bones above it: the node may outlive its sprite
};

}  // namespace engine
