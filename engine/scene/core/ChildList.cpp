#include "engine/scene/core/ChildList.h"

#include <bit>
#include <cassert>

#include "engine/scene/core/Node.h"

namespace engine {

ChildList::ChildList(Node* owner) : owner(owner) {}

ChildList::~ChildList() { clear(); }

bool ChildList::contains(const Node* child) const { return child && child->siblings == this; }

void ChildList::add(Node* child) {
  assert(!child->siblings && !child->resting);
  child->siblings = this;
  child->place = children.size();
  children.pushBack(child);
  unsorted = true;
}

void ChildList::remove(Node* child) {
  assert(contains(child) && children[child->place] == child);
  child->wake();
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
  renumber();
}

void ChildList::renumber() const {
  if (resting) resting->clear();
  for (std::ptrdiff_t i = 0; i < children.size(); ++i) {
    children[i]->place = i;
    children[i]->resting = false;
  }
}

void ChildList::setUnsorted(bool value) {
  unsorted = value;
  if (value) owner->wake();  // a visit sorts
}

void ChildList::sort() {
  if (!unsorted) return;
  unsorted = false;
  if (gaps) closeGaps();
  children.stableSort([](const Node* a, const Node* b) {
    int first = a->getLocalZOrder(), second = b->getLocalZOrder();
    return first != second ? first < second : a->getOrderOfArrival() < b->getOrderOfArrival();
  });
  renumber();
}

void ChildList::rest(const Node* child) {
  const auto word = std::size_t(child->place) / 64;
  if (!resting) resting = std::make_unique<std::vector<std::uint64_t>>();
  if (word >= resting->size()) resting->resize(std::size_t(children.size()) / 64 + 1);
  (*resting)[word] |= std::uint64_t(1) << child->place % 64;
}

void ChildList::wake(const Node* child) {
  (*resting)[std::size_t(child->place) / 64] &= ~(std::uint64_t(1) << child->place % 64);
}

std::ptrdiff_t ChildList::nextAwake(std::ptrdiff_t place) const {
  const std::vector<std::uint64_t>& words = *resting;
  auto word = std::size_t(place) / 64;
  if (word >= words.size()) return place;
  std::uint64_t awake = ~words[word] & ~std::uint64_t(0) << place % 64;
  while (!awake) {
    if (++word == words.size()) return std::ptrdiff_t(word) * 64;
    awake = ~words[word];
  }
  return std::ptrdiff_t(word) * 64 + std::countr_zero(awake);
}

}  // namespace engine
