// Plain growable arrays under these containers: ccArray owns a reference to each of its objects, ccCArray holds any
// values of a pointer's size. New code uses Vector and std::vector.
// Indexes are expected to be in range. An object has left its array before it is released.
#pragma once
#include <cstddef>

namespace engine {

class Ref;

struct ccArray {
  std::ptrdiff_t count, capacity;
  Ref** items;
};

ccArray* ccArrayNew(std::ptrdiff_t capacity);  // 0: room for 7
void ccArrayFree(ccArray*& array);             // null afterwards

// ---- Room ----
void ccArrayDoubleCapacity(ccArray* array);
void ccArrayEnsureExtraCapacity(ccArray* array, std::ptrdiff_t extra);
void ccArrayShrink(ccArray* array);

// ---- Finding: by address, -1 when absent ----
std::ptrdiff_t ccArrayGetIndexOfObject(const ccArray* array, const Ref* object);
bool ccArrayContainsObject(const ccArray* array, const Ref* object);

// ---- Adding: appending without "WithResize" expects room ----
void ccArrayAppendObject(ccArray* array, Ref* object);
void ccArrayAppendObjectWithResize(ccArray* array, Ref* object);
void ccArrayAppendArray(ccArray* array, const ccArray* added);
void ccArrayAppendArrayWithResize(ccArray* array, const ccArray* added);
void ccArrayInsertObjectAtIndex(ccArray* array, Ref* object, std::ptrdiff_t index);
void ccArraySwapObjectsAtIndexes(ccArray* array, std::ptrdiff_t first, std::ptrdiff_t second);

// ---- Removing: "fast" moves the last object into the gap; without `release` the caller takes the reference over ----
void ccArrayRemoveAllObjects(ccArray* array);  // from the last to the first
void ccArrayRemoveObjectAtIndex(ccArray* array, std::ptrdiff_t index, bool release = true);
void ccArrayRemoveObject(ccArray* array, const Ref* object, bool release = true);
void ccArrayFastRemoveObjectAtIndex(ccArray* array, std::ptrdiff_t index);
void ccArrayFastRemoveObject(ccArray* array, const Ref* object);
void ccArrayRemoveArray(ccArray* array, const ccArray* removed);

struct ccCArray {
  std::ptrdiff_t count, capacity;
  void** items;
};

ccCArray* ccCArrayNew(std::ptrdiff_t capacity);  // 0: room for 7
void ccCArrayFree(ccCArray* array);
void ccCArrayInsertValueAtIndex(ccCArray* array, void* value, std::ptrdiff_t index);
void ccCArrayRemoveValueAtIndex(ccCArray* array, std::ptrdiff_t index);

}  // namespace engine
