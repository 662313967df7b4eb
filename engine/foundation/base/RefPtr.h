// RefPtr<T> is a field that owns a reference; WeakPtr<T> is one that does not, and is null once the object has ended.
#pragma once
#include <cstddef>
#include <utility>

#include "engine/foundation/base/Ref.h"

namespace engine {

template <class T>
class RefPtr {
 public:
  RefPtr() = default;
  RefPtr(std::nullptr_t) {}
  RefPtr(T* object) : object(object) {
    if (object) retain(object);
  }
  RefPtr(const RefPtr& other) : RefPtr(other.object) {}
  RefPtr(RefPtr&& other) noexcept : object(std::exchange(other.object, nullptr)) {}
  ~RefPtr() {
    if (object) release(object);
  }

  // The new object is taken before the old one goes: they may be the same, or one may own the other.
  RefPtr& operator=(RefPtr other) noexcept {
    std::swap(object, other.object);
    return *this;
  }

  // Takes over a reference that the caller owns, such as that of a fresh `new`.
  static RefPtr adopt(T* object) {
    RefPtr pointer;
    pointer.object = object;
    return pointer;
  }

  T* get() const { return object; }
  T* operator->() const { return object; }
  T& operator*() const { return *object; }
  operator T*() const { return object; }

 private:
  // Through dependent calls, so that a header may hold a RefPtr to a class it only forward-declares.
  static void retain(T* object) { object->retain(); }
  static void release(T* object) { object->release(); }

  T* object = nullptr;
};

template <class T>
class WeakPtr {
 public:
  WeakPtr() = default;
  WeakPtr(std::nullptr_t) {}
  WeakPtr(T* object) : handle(object ? object->weakHandle() : nullptr) { use(); }
  WeakPtr(const WeakPtr& other) : handle(other.handle) { use(); }
  WeakPtr(WeakPtr&& other) noexcept : handle(std::exchange(other.handle, nullptr)) {}
  ~WeakPtr() {
    if (handle && --handle->users == 0) delete handle;
  }
  WeakPtr& operator=(WeakPtr other) noexcept {
    std::swap(handle, other.handle);
    return *this;
  }

  T* get() const { return handle ? static_cast<T*>(handle->object) : nullptr; }
  T* operator->() const { return get(); }
  T& operator*() const { return *get(); }
  operator T*() const { return get(); }

 private:
  void use() {
    if (handle) ++handle->users;
  }
  Watchable::WeakHandle* handle = nullptr;
};

}  // namespace engine
