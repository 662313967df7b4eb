// Shows its children only within a rectangle. Rectangles within rectangles show what they share.
#pragma once
#include "engine/scene/core/Node.h"
#include "engine/scene/offscreen/ScissorClip.h"

namespace engine {

class ClippingRectangleNode : public Node {
 public:
  static ClippingRectangleNode* create();
  static ClippingRectangleNode* create(const Rect& clippingRegion);
  ClippingRectangleNode();
  ~ClippingRectangleNode() override;

  const Rect& getClippingRegion() const { return clippingRegion; }  // in the node
  void setClippingRegion(const Rect& region) { clippingRegion = region; }
  bool isClippingEnabled() const { return clippingEnabled; }
  void setClippingEnabled(bool enabled) { clippingEnabled = enabled; }

  using Node::visit;
  void visit(Renderer* renderer, const Mat4& parentTransform, unsigned parentFlags) override;

 private:
  Rect clippingRegion;
  bool clippingEnabled = true;
  ScissorClip clip;
};

}  // namespace engine
