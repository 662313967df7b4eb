// Finding nodes by patterns of their names.
#pragma GCC diagnostic ignored "-Wmaybe-uninitialized"  // the compiler's own <regex> trips over it
#include <regex>
#include <span>

#include "engine/foundation/base/log.h"
#include "engine/scene/core/Node.h"

namespace engine {

namespace {

using Callback = std::function<bool(Node*)>;

// Whether the callback has ended the search.
bool search(const Node* node, std::span<const std::regex> path, const Callback& callback) {
  const Vector<Node*> children = node->getChildren();  // the callback may change the list
  for (Node* child : children) {
    if (!std::regex_match(child->getName(), path.front())) continue;
    if (path.size() > 1 ? search(child, path.subspan(1), callback) : callback(child)) return true;
  }
  return false;
}

bool searchDeeply(const Node* node, std::span<const std::regex> path, const Callback& callback) {
  if (search(node, path, callback)) return true;
  const Vector<Node*> children = node->getChildren();
  for (Node* child : children)
    if (searchDeeply(child, path, callback)) return true;
  return false;
}

}  // namespace

void Node::enumerateChildren(const std::string& name, const Callback& callback) const {
  if (name.empty() || !callback) return;
  std::string rest = name;
  bool deep = rest.size() >= 3 && rest.starts_with("//");
  if (deep) rest.erase(0, 2);
  if (rest.size() >= 4 && rest.ends_with("/..")) rest = "[[:alnum:]]+/" + rest.substr(0, rest.size() - 3);

  std::vector<std::regex> path;
  try {
    for (std::size_t slash; (slash = rest.find('/')) != std::string::npos; rest.erase(0, slash + 1))
      path.emplace_back(rest.substr(0, slash));
    path.emplace_back(rest);
  } catch (const std::regex_error& error) {
    return log("Node::enumerateChildren: \"%s\" is no pattern: %s", name.c_str(), error.what());
  }
  RefPtr<Node> self = const_cast<Node*>(this);  // a callback may let go of it
  deep ? searchDeeply(this, path, callback) : search(this, path, callback);
}

}  // namespace engine
