#include "engine/scene/offscreen/ClippingNode.h"

#include "engine/foundation/base/make.h"

namespace engine {

ClippingNode* ClippingNode::create() { return make<ClippingNode>(); }
ClippingNode* ClippingNode::create(Node* stencil) {
  return make<ClippingNode, &ClippingNode::initWithStencil>(stencil);
}
ClippingNode::ClippingNode() = default;

ClippingNode::~ClippingNode() {
  if (stencil) stencil->stopAllActions();
}

bool ClippingNode::initWithStencil(Node* value) {
  setStencil(value);
  clip.alphaThreshold = 1;
  clip.inverted = false;
  return true;
}

void ClippingNode::setStencil(Node* value) {
  if (stencil == value) return;
  RefPtr<Node> self = this, before = stencil;  // handlers run below
  stencil = value;
  transformUpdated = true;  // a stencil that stood elsewhere is placed anew
  if (before && before->isRunning()) {
    before->onExitTransitionDidStart();
    before->onExit();
  }
  if (!running || !stencil || stencil->isRunning()) return;
  stencil->onEnter();
  if (isTransitionFinished && stencil) stencil->onEnterTransitionDidFinish();
}

// ---- The stencil lives with the node ----

void ClippingNode::onEnter() {
  RefPtr<Node> self = this;
  Node::onEnter();
  if (running && stencil && !stencil->isRunning()) stencil->onEnter();
}

void ClippingNode::onEnterTransitionDidFinish() {
  RefPtr<Node> self = this;
  Node::onEnterTransitionDidFinish();
  if (stencil) stencil->onEnterTransitionDidFinish();
}

void ClippingNode::onExitTransitionDidStart() {
  RefPtr<Node> self = this;
  if (stencil) stencil->onExitTransitionDidStart();
  Node::onExitTransitionDidStart();
}

void ClippingNode::onExit() {
  RefPtr<Node> self = this;
  if (stencil && stencil->isRunning()) stencil->onExit();
  Node::onExit();
}

// ---- Drawing ----

void ClippingNode::visit(Renderer* renderer, const Mat4& parentTransform, unsigned parentFlags) {
  if (!visible || clipping || !hasContent()) return;
  if (!stencil) return Node::visit(renderer, parentTransform, parentFlags);
  clipping = true;
  unsigned flags = processParentFlags(parentTransform, parentFlags);
  clip.begin(renderer, globalZOrder, stencil, modelViewTransform, flags);
  Node::visit(renderer, parentTransform, flags);
  clip.end(renderer);
  clipping = false;
}

}  // namespace engine
