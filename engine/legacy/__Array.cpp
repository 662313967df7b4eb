/*
 * Guards a ccArray, which does the storing, against bad indexes and null objects. Methods that
 * take an object look up its index and go on to the one that takes an index; an absent object has
 * index -1, which holds refuses. Cloning goes through cloneOfElement for each object, so nested
 * containers are copied in depth.
 */
#include "engine/legacy/__Array.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <vector>

#include "engine/foundation/base/RefPtr.h"
#include "engine/foundation/base/make.h"
#include "engine/legacy/__String.h"
#include "engine/legacy/ccArray.h"
#include "engine/platform/files/FileUtils.h"

namespace engine {

Ref* cloneOfElement(const Ref* object) {
  // The objects being cloned right now, outermost first, shared by all nested calls. If an array
  // that holds itself is passed in, its clone asks for the same object again and gets null, so the
  // recursion ends. An object that merely occurs twice is copied twice, since it has been taken
  // off in between.
  static std::vector<const Ref*> open;
  auto* clonable = dynamic_cast<const Clonable*>(object);
  if (!clonable || std::ranges::find(open, object) != open.end()) return nullptr;
  open.push_back(object);
  auto* copy = dynamic_cast<Ref*>(clonable->clone());
  open.pop_back();
  return copy;
}

// ---- Creation ----

__Array* __Array::create() { return autoreleased(new __Array); }
__Array* __Array::createWithCapacity(unsigned capacity) { return autoreleased(new __Array(capacity)); }
__Array* __Array::createWithArray(const __Array* other) { return other ? other->clone() : nullptr; }

__Array* __Array::createWithObject(Ref* object) {
  __Array* array = create();
  // A null object is ignored, which leaves an empty array.
  array->addObject(object);
  return array;
}

__Array* __Array::createWithContentsOfFile(const std::string& fileName) {
  ValueVector values = FileUtils::getInstance()->getValueVectorFromFile(fileName);
  __Array* array = createWithCapacity(unsigned(values.size()));
  for (const Value& value : values) array->addObject(__String::create(value.asString()));
  return array;
}

// The capacity only saves growing later, and scripts may ask for any.
__Array::__Array(unsigned capacity) : data(ccArrayNew(std::min(capacity, 1u << 16))) {}
__Array::~__Array() { ccArrayFree(data); }

__Array* __Array::clone() const {
  __Array* copy = createWithCapacity(std::max(unsigned(count()), 1u));
  // Objects without a copy are skipped, so later ones move up: of three with the middle one not
  // clonable, the third lands at index 1.
  for (std::ptrdiff_t i = 0; i < count(); ++i) copy->addObject(cloneOfElement(objectAtIndex(i)));
  return copy;
}

// ---- Reading ----

std::ptrdiff_t __Array::count() const { return data->count; }
std::ptrdiff_t __Array::capacity() const { return data->capacity; }
std::ptrdiff_t __Array::indexOfObject(const Ref* object) const { return ccArrayGetIndexOfObject(data, object); }
Ref* __Array::objectAtIndex(std::ptrdiff_t index) const { return holds(index) ? data->items[index] : nullptr; }

Ref* __Array::randomObject() const {
  float part = float(std::rand()) * 0x1p-31f;
  // With 5 objects a part of 0.5 gives index 2. A rand() of 2147483647 rounds up to 2^31 as a
  // float and makes part exactly 1, which would be one past the end, so the first object is taken.
  // An empty array gives null.
  return objectAtIndex(part == 1 ? 0 : std::ptrdiff_t(std::floor(float(count()) * part)));
}

bool __Array::isEqualToArray(const __Array* other) const {
  // Compares pointers, not contents. The count is checked first so that the other array isn't read
  // past its end; an empty array matches any other.
  return other && other->count() >= count() && std::equal(data->items, data->items + count(), other->data->items);
}

// ---- Adding ----

void __Array::addObject(Ref* object) {
  if (object) ccArrayAppendObjectWithResize(data, object);
}

void __Array::addObjectsFromArray(const __Array* other) {
  if (other) ccArrayAppendArrayWithResize(data, other->data);
}

void __Array::insertObject(Ref* object, std::ptrdiff_t index) {
  // An index equal to the count is allowed and appends.
  if (object && (holds(index) || index == count())) ccArrayInsertObjectAtIndex(data, object, index);
}

// ---- Removing ----

void __Array::removeObjectAtIndex(std::ptrdiff_t index, bool release) {
  if (holds(index)) ccArrayRemoveObjectAtIndex(data, index, release);
}

void __Array::removeObjectsInArray(const __Array* other) {
  if (other) ccArrayRemoveArray(data, other->data);
}

void __Array::removeAllObjects() { ccArrayRemoveAllObjects(data); }

void __Array::fastRemoveObjectAtIndex(std::ptrdiff_t index) {
  if (holds(index)) ccArrayFastRemoveObjectAtIndex(data, index);
}

// ---- Rearranging ----

void __Array::exchangeObject(const Ref* first, const Ref* second) {
  exchangeObjectAtIndex(indexOfObject(first), indexOfObject(second));
}

void __Array::exchangeObjectAtIndex(std::ptrdiff_t first, std::ptrdiff_t second) {
  if (holds(first) && holds(second)) ccArraySwapObjectsAtIndexes(data, first, second);
}

void __Array::replaceObjectAtIndex(std::ptrdiff_t index, Ref* object, bool) {
  if (!object || !holds(index)) return;
  // Inserting first pushes the old object to index + 1: b replaced by x in a, b, c gives a, x, b,
  // c and then a, x, c. The new object is thus in the array before the old one goes.
  insertObject(object, index);
  removeObjectAtIndex(index + 1);
}

void __Array::reverseObjects() { std::reverse(data->items, data->items + count()); }
void __Array::reduceMemoryFootprint() { ccArrayShrink(data); }

}  // namespace engine
