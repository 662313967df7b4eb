// The children of a node: retained, in drawing order, each knowing its own place. Removing leaves a gap that is closed
// when the list is read next, so taking out n children one by one costs n and not n squared.
#pragma once
#include "engine/foundation/base/Vector.h"

namespace engine {

class Node;

class ChildList {
 public:
  ChildList();
  ~ChildList();

  const Vector<Node*>& all() const;  // without gaps
  std::ptrdiff_t size() const { return children.size() - gaps; }
  bool empty() const { return size() == 0; }
  bool contains(const Node* child) const;

  void add(Node* child);     // expects a node that is in no list
  void remove(Node* child);  // expects one of its children; releases it
  void clear();              // releases all of them

  // Back into drawing order at the next sort().
  void markUnsorted() { unsorted = true; }
  bool isUnsorted() const { return unsorted; }
  void setUnsorted(bool value) { unsorted = value; }
  void sort();

  // For walks during which nodes may come and go: read both anew at each step. A place may be empty (null).
  std::ptrdiff_t places() const { return children.size(); }
  Node* at(std::ptrdiff_t place) const { return children[place]; }

 private:
  mutable Vector<Node*> children;
  mutable std::ptrdiff_t gaps = 0;
  bool unsorted = false;
};

}  // namespace engine
