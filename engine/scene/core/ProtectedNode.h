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
  virtual void removeProtectedChild(Node* child, bool cleanup = true);
  virtual void removeProtectedChildByTag(int tag, bool cleanup = true);
  virtual void removeAllProtectedChildren() { removeAllProtectedChildrenWithCleanup(true); }
  virtual void removeAllProtectedChildrenWithCleanup(bool cleanup);
  virtual void reorderProtectedChild(Node* child, int localZOrder);
  virtual void sortAllProtectedChildren() { protectedChildren.sort(); }

  void visit(Renderer* renderer, const Mat4& parentTransform, unsigned parentFlags) override;
  using Node::visit;
  void onEnter() override;
  void onEnterTransitionDidFinish() override;
  void onExitTransitionDidStart() override;
  void onExit() override;
  void cleanup() override;

  // They follow the node's displayed colour and opacity whether it cascades or not.
  void updateDisplayedOpacity(std::uint8_t parentOpacity) override;
  void updateDisplayedColor(const Color3B& parentColor) override;
  void disableCascadeOpacity() override;
  void disableCascadeColor() override;

 protected:
  ChildList* innerChildren() override { return &protectedChildren; }
  void giveAway(Node* child) override;

  ChildList protectedChildren{this};
};

}  // namespace engine
