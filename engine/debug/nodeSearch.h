// Finding nodes and what they cover.
#pragma once
#include <string>
#include <vector>

#include "engine/foundation/math/Geometry.h"

namespace engine {

class Node;

namespace utils {

std::vector<Node*> findChildren(const Node& node, const std::string& name);  // `name` as for Node::enumerateChildren

// In the world: the node's own content together with that of its visible descendants.
Rect getCascadeBoundingBox(const Node* node);

}  // namespace utils
}  // namespace engine
