#include "engine/scene/layer/ParallaxNode.h"

#include "engine/foundation/base/log.h"
#include "engine/foundation/base/make.h"
#include "engine/scene/core/Scene.h"

namespace engine {

ParallaxNode* ParallaxNode::create() { return make<ParallaxNode>(); }
ParallaxNode::ParallaxNode() = default;
ParallaxNode::~ParallaxNode() = default;

Vec2 ParallaxNode::absolutePosition() const {
  Vec2 sum = position;
  const Scene* scene = getScene();
  for (const Node* node = parent; node; node = node->getParent())
    sum += node == scene ? scene->getUncarriedPosition() : node->getPosition();
  return sum;
}

// Its own movement comes on top, as for any child.
void ParallaxNode::place(Node* child, const PointObject& point, const Vec2& position) {
  child->setPosition(position.x * point.ratio.x - position.x + point.offset.x,
                     position.y * point.ratio.y - position.y + point.offset.y);
}

// ---- Children ----

void ParallaxNode::addChild(Node* child, int order, const Vec2& ratio, const Vec2& offset) {
  if (!child) return log("ParallaxNode::addChild: there is no child");
  RefPtr<Node> kept = child;
  place(child, parallaxArray[child] = {ratio, offset}, absolutePosition());
  Node::addChild(child, order, child->getName());
  if (!children.contains(child)) parallaxArray.erase(child);  // refused
}

void ParallaxNode::addChild(Node* child) { addChild(child, 0, std::string()); }
void ParallaxNode::addChild(Node* child, int order) { addChild(child, order, std::string()); }
void ParallaxNode::addChild(Node* child, int order, int) { addChild(child, order, std::string()); }
void ParallaxNode::addChild(Node*, int, const std::string&) {
  log("ParallaxNode::addChild: a child needs a ratio and an offset");
}

void ParallaxNode::childRemoved(Node* child) { parallaxArray.erase(child); }

// ---- Drawing ----

void ParallaxNode::visit(Renderer* renderer, const Mat4& parentTransform, unsigned parentFlags) {
  Vec2 position = absolutePosition();
  if (position != lastPosition) {
    for (const auto& [child, point] : parallaxArray) place(child, point, position);
    lastPosition = position;
  }
  Node::visit(renderer, parentTransform, parentFlags);
}

}  // namespace engine
