#include "engine/scene/core/ChildList.h"

#include "engine/scene/core/Node.h"

namespace engine {

ChildList::ChildList(Node* owner) : owner(owner) {}

ChildList::~ChildList() { clear(); }

bool ChildList::contains(const Node* child) const { return child && child->siblings == this; }

void ChildList::add(Node* child) {
  child->siblings = this;
  child->place = children.size();
  children.pushBack(child);
  unsorted = true;
}

void ChildList::remove(Node* child) {
  child->siblings = nullptr;
  if (child->place == children.size() - 1) return children.popBack();
  ++gaps;
  children.vacate(child->place);
}

void ChildList::clear() {
  closeGaps();
  for (Node* child : children) child->siblings = nullptr;
  children.clear();
}

void ChildList::closeGaps() const {
  if (gaps) children.closeGaps();
  gaps = 0;
  for (std::ptrdiff_t i = 0; i < children.size(); ++i) children[i]->place = i;
}

void ChildList::sort() {
  if (!unsorted) return;
  unsorted = false;
  if (gaps) closeGaps();
  children.stableSort([](const Node* a, const Node* b) {
    int first = a->getLocalZOrder(), second = b->getLocalZOrder();
    return first != second ? first < second : a->getOrderOfArrival() < b->getOrderOfArrival();
  });
  for (std::ptrdiff_t i = 0; i < children.size(); ++i) children[i]->place = i;
}

}  // namespace engine
