// Finding nodes and what they cover.
#pragma once
#include <string>
#include <vector>

#include "engine/foundation/math/Geometry.h"

namespace engine {

class Node;

// What draws a figure that need not begin at the node's corner, nor keep to its content size.
class Figure {
 public:
  virtual Rect getBoxInWorld() const = 0;

 protected:
  ~Figure() = default;
};

namespace utils {

std::vector<Node*> findChildren(const Node& node, const std::string& name);  // `name` as for Node::enumerateChildren

// In the world: the node's own content together with that of its visible descendants.
Rect getCascadeBoundingBox(const Node* node);

}  // namespace utils
}  // namespace engine
