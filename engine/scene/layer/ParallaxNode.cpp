#include "engine/scene/layer/ParallaxNode.h"

#include <algorithm>

#include "engine/foundation/base/log.h"
#include "engine/foundation/base/make.h"

namespace engine {

ParallaxNode* ParallaxNode::create() { return make<ParallaxNode>(); }
ParallaxNode::ParallaxNode() = default;
ParallaxNode::~ParallaxNode() = default;

Vec2 ParallaxNode::absolutePosition() const {
  Vec2 sum = position;
  for (const Node* node = parent; node; node = node->getParent()) sum += node->getPosition();
  return sum;
}

// Its own movement comes on top, as for any child.
void ParallaxNode::place(const PointObject& point, const Vec2& position) {
  point.child->setPosition(position.x * point.ratio.x - position.x + point.offset.x,
                           position.y * point.ratio.y - position.y + point.offset.y);
}

// ---- Children ----

void ParallaxNode::addChild(Node* child, int order, const Vec2& ratio, const Vec2& offset) {
  if (!child) return log("ParallaxNode::addChild: there is no child");
  RefPtr<Node> kept = child;
  forget(child);
  parallaxArray.push_back({ratio, offset, child});
  place(parallaxArray.back(), absolutePosition());
  Node::addChild(child, order, child->getName());
  if (child->getParent() != this) forget(child);  // refused, or taken out by a handler of its entering
}

void ParallaxNode::forget(const Node* child) {
  std::erase_if(parallaxArray, [child](const PointObject& point) { return point.child == child; });
}

void ParallaxNode::addChild(Node* child) { addChild(child, 0, std::string()); }
void ParallaxNode::addChild(Node* child, int order) { addChild(child, order, std::string()); }
void ParallaxNode::addChild(Node* child, int order, int) { addChild(child, order, std::string()); }
void ParallaxNode::addChild(Node*, int, const std::string&) {
  log("ParallaxNode::addChild: a child needs a ratio and an offset");
}

void ParallaxNode::removeChild(Node* child, bool cleanup) {
  forget(child);
  Node::removeChild(child, cleanup);
}

void ParallaxNode::removeAllChildrenWithCleanup(bool cleanup) {
  parallaxArray.clear();
  Node::removeAllChildrenWithCleanup(cleanup);
}

// ---- Drawing ----

void ParallaxNode::visit(Renderer* renderer, const Mat4& parentTransform, unsigned parentFlags) {
  Vec2 position = absolutePosition();
  if (position != lastPosition) {
    for (const PointObject& point : parallaxArray) place(point, position);
    lastPosition = position;
  }
  Node::visit(renderer, parentTransform, parentFlags);
}

}  // namespace engine
