// A node with a second list of children that getChildren, getChildByTag and removeAllChildren leave alone. Widgets keep
// the nodes that draw them there. They are drawn between the node's own drawing and its ordinary children.
#pragma once
#include "engine/scene/core/Node.h"

namespace engine {

class ProtectedNode : public Node {
 public:
  static ProtectedNode* create();
  ~ProtectedNode() override;

  virtual void addProtectedChild(Node* child);
  virtual void addProtectedChild(Node* child, int localZOrder);
  virtual void addProtectedChild(Node* child, int localZOrder, int tag);
  virtual Node* getProtectedChildByTag(int tag) const;
  const Vector<Node*>& getProtectedChildren() const { return protectedChildren.all(); }
  virtual void removeProtectedChild(Node* child, bool cleanup = true);
  virtual void removeProtectedChildByTag(int tag, bool cleanup = true);
  virtual void removeAllProtectedChildren() { removeAllProtectedChildrenWithCleanup(true); }
  virtual void removeAllProtectedChildrenWithCleanup(bool cleanup);
  virtual void reorderProtectedChild(Node* child, int localZOrder);
  virtual void sortAllProtectedChildren() { protectedChildren.sort(); }

  void visit(Renderer* renderer, const Mat4& parentTransform, unsigned parentFlags) override;
  using Node::visit;

  // Protected children follow the node's displayed colour and opacity whether it cascades or not.
  using Node::disableCascadeColor;
  using Node::disableCascadeOpacity;

 protected:
  ChildList* innerChildren() override { return &protectedChildren; }
  void giveAway(Node* child) override;

  ChildList protectedChildren{this};
};

}  // namespace engine
