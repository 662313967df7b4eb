// Moves its node, typically the layer that holds the world, so that another node within it stays in the middle of the
// screen; with a rectangle, nothing outside of that is shown. Ends when the followed node leaves the scene.
#pragma once
#include "engine/actions/Created.h"
#include "engine/foundation/math/Geometry.h"

namespace engine {

class Node;

class Follow : public Created<Follow, Action> {
 public:
  static Follow* create(Node* followed, const Rect& world = Rect());
  bool isBoundarySet() const { return boundarySet; }
  void setBoundarySet(bool value) { boundarySet = value; }

  Action* reverse() const override { return clone(); }
  bool isDone() const override;
  void step(float seconds) override;

 protected:
  auto fields() { return std::tie(followed, world); }
  bool ready();

 private:
  RefPtr<Node> followed;
  Rect world;
  bool boundarySet = false;
  Vec2 middle;           // of the screen
  Vec2 lowest, highest;  // where the target may be
};

}  // namespace engine
