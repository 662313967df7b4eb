// The components of one node, by name. A node makes it with its first component; nobody else needs it.
#pragma once
#include <string>

#include "engine/foundation/base/Map.h"

namespace engine {

class Component;
class Node;

class ComponentContainer {
 public:
  explicit ComponentContainer(Node* owner);
  ~ComponentContainer();

  Component* get(const std::string& name) const;
  bool add(Component* component);  // false when the name is taken
  bool remove(const std::string& name);
  bool remove(Component* component);
  void removeAll();  // and ends the node's per-frame update
  void visit(float delta);
  bool isEmpty() const { return components.empty(); }

 private:
  Map<std::string, Component*> components;
  Node* owner;
};

}  // namespace engine
