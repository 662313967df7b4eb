/*
 * Keeps pointers in one block of memory that grows through realloc. Templates shared by both array
 * kinds change the capacity and open or close gaps, and know nothing of ownership. The ccArray
 * functions add the reference counting around them: they retain on the way in and release once the
 * array is consistent again. The ccCArray functions store bare values and leave their lifetime to
 * the caller.
 */
#include "engine/legacy/ccArray.h"

#include <algorithm>
#include <cstdlib>
#include <new>
#include <utility>

#include "engine/foundation/base/Ref.h"

namespace engine {

// ---- Both kinds ----

template <class Array>
static void setCapacity(Array* array, std::ptrdiff_t capacity) {
  // The result is checked before items is overwritten, so a failed growth throws and leaves the
  // old block and capacity in place.
  auto* moved = std::realloc(array->items, std::size_t(capacity) * sizeof *array->items);
  if (!moved) throw std::bad_alloc();
  array->items = static_cast<decltype(array->items)>(moved);
  array->capacity = capacity;
}

template <class Array>
static Array* newArray(std::ptrdiff_t capacity) {
  // The braces zero all fields. With items null, realloc allocates a first block.
  auto* array = new Array{};
  setCapacity(array, capacity == 0 ? 7 : capacity);
  return array;
}

template <class Array, class Item>
static void insertAt(Array* array, Item item, std::ptrdiff_t index) {
  // Needs one free slot. Copying starts at the back because the ranges overlap: inserting at 1 in
  // [a, b, c] moves c to 3, then b to 2.
  std::copy_backward(array->items + index, array->items + array->count, array->items + array->count + 1);
  array->items[index] = item;
  ++array->count;
}

template <class Array>
static void takeOut(Array* array, std::ptrdiff_t index) {
  std::copy(array->items + index + 1, array->items + array->count, array->items + index);
  --array->count;
}

// ---- ccArray ----

ccArray* ccArrayNew(std::ptrdiff_t capacity) { return newArray<ccArray>(capacity); }

void ccArrayFree(ccArray*& array) {
  if (!array) return;
  ccArrayRemoveAllObjects(array);
  std::free(array->items);
  delete std::exchange(array, nullptr);
}

void ccArrayDoubleCapacity(ccArray* array) { setCapacity(array, 2 * array->capacity); }

void ccArrayEnsureExtraCapacity(ccArray* array, std::ptrdiff_t extra) {
  while (array->capacity < array->count + extra) ccArrayDoubleCapacity(array);
}

void ccArrayShrink(ccArray* array) {
  // At least one slot stays, because doubling a capacity of 0 would keep
  // ccArrayEnsureExtraCapacity looping forever.
  std::ptrdiff_t wanted = std::max<std::ptrdiff_t>(array->count, 1);
  if (wanted < array->capacity) setCapacity(array, wanted);
}

std::ptrdiff_t ccArrayGetIndexOfObject(const ccArray* array, const Ref* object) {
  Ref** end = array->items + array->count;
  Ref** found = std::find(array->items, end, object);
  return found == end ? -1 : found - array->items;
}

bool ccArrayContainsObject(const ccArray* array, const Ref* object) {
  return ccArrayGetIndexOfObject(array, object) != -1;
}

void ccArrayAppendObject(ccArray* array, Ref* object) {
  object->retain();
  array->items[array->count++] = object;
}

void ccArrayAppendObjectWithResize(ccArray* array, Ref* object) {
  ccArrayEnsureExtraCapacity(array, 1);
  ccArrayAppendObject(array, object);
}

void ccArrayAppendArray(ccArray* array, const ccArray* added) {
  // The count is read once, so an array can be appended to itself: [a, b] becomes [a, b, a, b] and
  // the loop ends.
  for (std::ptrdiff_t i = 0, count = added->count; i < count; ++i) ccArrayAppendObject(array, added->items[i]);
}

void ccArrayAppendArrayWithResize(ccArray* array, const ccArray* added) {
  ccArrayEnsureExtraCapacity(array, added->count);
  ccArrayAppendArray(array, added);
}

void ccArrayInsertObjectAtIndex(ccArray* array, Ref* object, std::ptrdiff_t index) {
  // Room comes first: if this throws, the object has not been retained yet.
  ccArrayEnsureExtraCapacity(array, 1);
  object->retain();
  insertAt(array, object, index);
}

void ccArraySwapObjectsAtIndexes(ccArray* array, std::ptrdiff_t first, std::ptrdiff_t second) {
  std::swap(array->items[first], array->items[second]);
}

void ccArrayRemoveAllObjects(ccArray* array) {
  while (array->count > 0) array->items[--array->count]->release();
}

void ccArrayRemoveObjectAtIndex(ccArray* array, std::ptrdiff_t index, bool release) {
  // The pointer is saved because takeOut overwrites its slot. Releasing last lets a destructor
  // that looks at the array find it in order.
  Ref* object = array->items[index];
  takeOut(array, index);
  if (release) object->release();
}

void ccArrayRemoveObject(ccArray* array, const Ref* object, bool release) {
  std::ptrdiff_t index = ccArrayGetIndexOfObject(array, object);
  if (index != -1) ccArrayRemoveObjectAtIndex(array, index, release);
}

void ccArrayFastRemoveObjectAtIndex(ccArray* array, std::ptrdiff_t index) {
  Ref* object = array->items[index];
  // Removing index 1 from [a, b, c, d] gives [a, d, c]. For the last index the slot is assigned to
  // itself.
  array->items[index] = array->items[--array->count];
  object->release();
}

void ccArrayFastRemoveObject(ccArray* array, const Ref* object) {
  std::ptrdiff_t index = ccArrayGetIndexOfObject(array, object);
  if (index != -1) ccArrayFastRemoveObjectAtIndex(array, index);
}

void ccArrayRemoveArray(ccArray* array, const ccArray* removed) {
  // The loop below would skip objects if both were the same array: [a, b, c] loses a, then c at
  // index 1, and b would stay.
  if (array == removed) return ccArrayRemoveAllObjects(array);
  for (std::ptrdiff_t i = 0; i < removed->count; ++i) ccArrayRemoveObject(array, removed->items[i]);
}

// ---- ccCArray ----

ccCArray* ccCArrayNew(std::ptrdiff_t capacity) { return newArray<ccCArray>(capacity); }

// The pointer is passed by value, so unlike with ccArrayFree the caller's own copy is not cleared.
void ccCArrayFree(ccCArray* array) {
  if (!array) return;
  std::free(array->items);
  delete array;
}

void ccCArrayInsertValueAtIndex(ccCArray* array, void* value, std::ptrdiff_t index) {
  // Doubles while one slot is still free: at capacity 7, the seventh value already makes it 14.
  if (array->count + 1 >= array->capacity) setCapacity(array, 2 * array->capacity);
  insertAt(array, value, index);
}

void ccCArrayRemoveValueAtIndex(ccCArray* array, std::ptrdiff_t index) { takeOut(array, index); }

}  // namespace engine
