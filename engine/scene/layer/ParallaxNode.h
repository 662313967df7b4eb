// Moves each of its children by a part of its own movement: backgrounds that scroll more slowly the farther they are.
// Children need a ratio and an offset, so the other forms of addChild add nothing.
#pragma once
#include <unordered_map>

#include "engine/scene/core/Node.h"

namespace engine {

class ParallaxNode : public Node {
 public:
  static ParallaxNode* create();
  ParallaxNode();
  ~ParallaxNode() override;

  // The child stands at this node's absolute position times the ratio, plus the offset.
  void addChild(Node* child, int localZOrder, const Vec2& ratio, const Vec2& offset);
  void addChild(Node* child) override;
  void addChild(Node* child, int localZOrder) override;
  void addChild(Node* child, int localZOrder, int tag) override;
  void addChild(Node* child, int localZOrder, const std::string& name) override;

  // The sum of the positions up to the root, but for what a transition moves the scene: that moves all layers alike.
  Vec2 absolutePosition() const;

  using Node::visit;
  void visit(Renderer* renderer, const Mat4& parentTransform, unsigned parentFlags) override;

 private:
  struct PointObject {
    Vec2 ratio, offset;
  };
  void childRemoved(Node* child) override;
  static void place(Node* child, const PointObject& point, const Vec2& position);

  Vec2 lastPosition{-100, -100};                         // as of the last time the children were placed
  std::unordered_map<Node*, PointObject> parallaxArray;  // the child list holds the nodes
};

}  // namespace engine
