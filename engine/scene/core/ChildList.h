// The children of a node: retained, in drawing order, each knowing its own place. Removing leaves a gap that is closed
// when the list is read next, so taking out n children one by one costs n and not n squared.
#pragma once
#include <cstdint>
#include <memory>
#include <vector>

#include "engine/foundation/base/Vector.h"

namespace engine {

class Node;

class ChildList {
 public:
  explicit ChildList(Node* owner);
  ~ChildList();
  ChildList(const ChildList&) = delete;
  ChildList& operator=(const ChildList&) = delete;

  const Vector<Node*>& all() const {  // without gaps
    if (gaps) closeGaps();
    return children;
  }
  std::ptrdiff_t size() const { return children.size() - gaps; }
  bool empty() const { return size() == 0; }
  bool contains(const Node* child) const;
  Node* getOwner() const { return owner; }

  void add(Node* child);     // expects a node that is in no list
  void remove(Node* child);  // expects one of the children; releases it
  void clear();              // releases all of them

  // Sorting waits for the next visit: by local order, then by arrival.
  bool isUnsorted() const { return unsorted; }
  void setUnsorted(bool value);
  void sort();

  // For walks that run no handlers: a place may be a gap (null), and the number of places may change.
  std::ptrdiff_t places() const { return children.size(); }
  Node* at(std::ptrdiff_t place) const { return children[place]; }
  void closeManyGaps() const {  // before such a walk; not for a few, since it wakes all children
    if (gaps > size()) closeGaps();
  }

  // Children that show nothing until they, or something above them, change may rest: visits pass over them. An owner
  // that rests has only such children, in order and without gaps.
  void rest(const Node* child);
  void wake(const Node* child);
  std::ptrdiff_t awakeFrom(std::ptrdiff_t place) const {  // the first place from this one on that does not rest
    return resting ? nextAwake(place) : place;
  }

  // For walks that run handlers, which may add and remove nodes: goes through those that are children now and skips who
  // has left. The caller keeps the owner of the list alive.
  template <class Function>
  void walk(Function function) const {
    if (empty()) return;
    const Vector<Node*> copy = all();
    for (Node* child : copy)
      if (contains(child)) function(child);
  }

 private:
  void closeGaps() const;
  void renumber() const;
  std::ptrdiff_t nextAwake(std::ptrdiff_t place) const;

  Node* owner;
  mutable Vector<Node*> children;
  // A bit for each place; those beyond the end are awake. Apart, since every node has a list and few have this.
  mutable std::unique_ptr<std::vector<std::uint64_t>> resting;
  mutable int gaps = 0;
  bool unsorted = false;
};

}  // namespace engine
