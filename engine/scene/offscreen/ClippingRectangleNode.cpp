#include "engine/scene/offscreen/ClippingRectangleNode.h"

#include "engine/foundation/base/make.h"

namespace engine {

ClippingRectangleNode* ClippingRectangleNode::create() { return make<ClippingRectangleNode>(); }

ClippingRectangleNode* ClippingRectangleNode::create(const Rect& region) {
  auto* node = create();
  node->setClippingRegion(region);
  return node;
}

ClippingRectangleNode::ClippingRectangleNode() = default;
ClippingRectangleNode::~ClippingRectangleNode() = default;

void ClippingRectangleNode::visit(Renderer* renderer, const Mat4& parentTransform, unsigned parentFlags) {
  if (!visible) return;
  if (!clippingEnabled) return Node::visit(renderer, parentTransform, parentFlags);
  unsigned flags = processParentFlags(parentTransform, parentFlags);
  clip.begin(renderer, globalZOrder, clippingRegion, modelViewTransform);
  Node::visit(renderer, parentTransform, flags);
  clip.end(renderer, globalZOrder);
}

}  // namespace engine
