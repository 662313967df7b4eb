#include "engine/debug/nodeSearch.h"

#include "engine/scene/core/Node.h"

namespace engine::utils {

std::vector<Node*> findChildren(const Node& node, const std::string& name) {
  std::vector<Node*> found;
  node.enumerateChildren(name, [&](Node* child) {
    found.push_back(child);
    return false;
  });
  return found;
}

Rect getCascadeBoundingBox(const Node* node) {
  Rect all;
  auto take = [&](const Rect& box) {
    if (!(box.size.width > 0 && box.size.height > 0)) return;
    if (all.size.width > 0)
      all.merge(box);
    else
      all = box;
  };
  if (!node) return all;
  for (Node* child : node->getChildren())
    if (child->isVisible()) take(getCascadeBoundingBox(child));
  if (const auto* figure = dynamic_cast<const Figure*>(node)) {
    take(figure->getBoxInWorld());
    return all;
  }
  const Size& size = node->getContentSize();
  if (size.width > 0 && size.height > 0)
    take(RectApplyAffineTransform(Rect(Vec2(), size), node->getNodeToWorldAffineTransform()));
  return all;
}

}  // namespace engine::utils
