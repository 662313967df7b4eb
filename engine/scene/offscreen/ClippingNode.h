// Shows its children only where another node, the stencil, is drawn. The stencil itself isn't seen; it is no child, but
// it lives with the node and moves with it. For rectangles ClippingRectangleNode is cheaper.
#pragma once
#include "engine/scene/core/Node.h"
#include "engine/scene/offscreen/StencilClip.h"

namespace engine {

class ClippingNode : public Node {
 public:
  static ClippingNode* create();
  static ClippingNode* create(Node* stencil);
  ClippingNode();
  ~ClippingNode() override;
  bool init() override { return initWithStencil(nullptr); }
  virtual bool initWithStencil(Node* stencil);

  virtual bool hasContent() const { return !children.empty(); }
  Node* getStencil() const { return stencil; }
  void setStencil(Node* value);  // null: nothing is clipped
  // Below 1, the stencil counts only where its texture has more alpha than that.
  float getAlphaThreshold() const { return clip.alphaThreshold; }
  void setAlphaThreshold(float threshold) { clip.alphaThreshold = threshold; }
  bool isInverted() const { return clip.inverted; }
  void setInverted(bool inverted) { clip.inverted = inverted; }

  void onEnter() override;
  void onEnterTransitionDidFinish() override;
  void onExitTransitionDidStart() override;
  void onExit() override;
  using Node::visit;
  void visit(Renderer* renderer, const Mat4& parentTransform, unsigned parentFlags) override;

 private:
  template <class Call>
  void callStencil(Call call);

  RefPtr<Node> stencil;
  bool callingStencil = false;  // it may hold this very node, which then does nothing more with it
  StencilClip clip;
};

}  // namespace engine
