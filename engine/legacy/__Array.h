// An array of objects that is an object itself, for scripts and a game's own C++. New code uses Vector.
// Scripts reach it directly: an index out of range or a null object changes nothing.
#pragma once
#include <cstddef>
#include <string>

#include "engine/foundation/base/Clonable.h"
#include "engine/foundation/base/Ref.h"
#include "engine/legacy/DataVisitor.h"

namespace engine {

struct ccArray;

// For the clone of a container: the copy of one of its objects. Null for an object that cannot be cloned, and for one
// whose own clone is being made, since it holds itself.
Ref* cloneOfElement(const Ref* object);

class __Array : public Ref, public Clonable, public Visitable {
 public:
  static __Array* create();
  static __Array* createWithObject(Ref* object);
  static __Array* createWithCapacity(unsigned capacity);
  static __Array* createWithArray(const __Array* other);                  // its clone
  static __Array* createWithContentsOfFile(const std::string& fileName);  // a property list, as __String objects
  explicit __Array(unsigned capacity = 7);
  ~__Array() override;

  // ---- Reading ----
  std::ptrdiff_t count() const;
  std::ptrdiff_t capacity() const;
  std::ptrdiff_t indexOfObject(const Ref* object) const;  // -1 when absent
  bool containsObject(const Ref* object) const { return indexOfObject(object) >= 0; }
  Ref* objectAtIndex(std::ptrdiff_t index) const;
  Ref* lastObject() const { return objectAtIndex(count() - 1); }
  Ref* randomObject() const;
  bool isEqualToArray(const __Array* other) const;  // whether the other begins with these very objects

  // ---- Adding ----
  void addObject(Ref* object);
  void addObjectsFromArray(const __Array* other);
  void insertObject(Ref* object, std::ptrdiff_t index);

  // ---- Removing: without `release` the caller takes the reference over; "fast" moves the last one into the gap ----
  void removeLastObject(bool release = true) { removeObjectAtIndex(count() - 1, release); }
  void removeObject(const Ref* object, bool release = true) { removeObjectAtIndex(indexOfObject(object), release); }
  void removeObjectAtIndex(std::ptrdiff_t index, bool release = true);
  void removeObjectsInArray(const __Array* other);
  void removeAllObjects();
  void fastRemoveObject(const Ref* object) { fastRemoveObjectAtIndex(indexOfObject(object)); }
  void fastRemoveObjectAtIndex(std::ptrdiff_t index);

  // ---- Rearranging ----
  void exchangeObject(const Ref* first, const Ref* second);
  void exchangeObjectAtIndex(std::ptrdiff_t first, std::ptrdiff_t second);
  void replaceObjectAtIndex(std::ptrdiff_t index, Ref* object, bool release = true);  // always releases the old one
  void reverseObjects();
  void reduceMemoryFootprint();

  void accept(DataVisitor& visitor) const override { visitor.visit(*this); }
  __Array* clone() const override;  // of the objects that can be cloned

 private:
  bool holds(std::ptrdiff_t index) const { return index >= 0 && index < count(); }
  ccArray* data;
};

}  // namespace engine
