// An ordered list of engine objects (T is a pointer) that owns one reference for each place.
// To walk one while callbacks may change it, walk a copy: the copy keeps its elements alive.
#pragma once
#include <algorithm>
#include <cstddef>
#include <initializer_list>
#include <utility>
#include <vector>

#include "engine/foundation/base/Ref.h"

namespace engine {

template <class T>
class Vector {
 public:
  using const_iterator = typename std::vector<T>::const_iterator;

  Vector() = default;
  explicit Vector(std::ptrdiff_t capacity) { reserve(capacity); }
  Vector(std::initializer_list<T> objects) : data(objects) { retainAll(); }
  Vector(const Vector& other) : data(other.data) { retainAll(); }
  Vector(Vector&& other) noexcept : data(std::move(other.data)) { other.data.clear(); }
  ~Vector() { clear(); }
  Vector& operator=(const Vector& other) {
    if (this != &other) Vector(other).swap(*this);
    return *this;
  }
  Vector& operator=(Vector&& other) noexcept {
    Vector taken(std::move(other));
    swap(taken);
    return *this;
  }
  void swap(Vector& other) noexcept { data.swap(other.data); }

  // ---- Reading ----
  const_iterator begin() const { return data.begin(); }
  const_iterator end() const { return data.end(); }
  std::ptrdiff_t size() const { return std::ptrdiff_t(data.size()); }
  bool empty() const { return data.empty(); }
  T at(std::ptrdiff_t index) const { return data.at(std::size_t(index)); }
  T operator[](std::ptrdiff_t index) const { return data[std::size_t(index)]; }
  T front() const { return data.front(); }
  T back() const { return data.back(); }
  std::ptrdiff_t getIndex(const void* object) const {  // -1 when it is not in the list
    auto found = std::find(data.begin(), data.end(), object);
    return found == data.end() ? -1 : found - data.begin();
  }
  bool contains(const void* object) const { return getIndex(object) >= 0; }

  // ---- Changing: an element has left the list before it is released ----
  void reserve(std::ptrdiff_t capacity) {
    if (capacity > 0) data.reserve(std::size_t(capacity));
  }
  void pushBack(T object) {
    data.push_back(object);
    object->retain();
  }
  void insert(std::ptrdiff_t index, T object) {
    data.insert(data.begin() + index, object);
    object->retain();
  }
  void replace(std::ptrdiff_t index, T object) {
    object->retain();
    std::exchange(data[std::size_t(index)], object)->release();
  }
  void erase(std::ptrdiff_t index) {
    T object = data[std::size_t(index)];
    data.erase(data.begin() + index);
    object->release();
  }
  bool eraseObject(const void* object) {
    auto index = getIndex(object);
    if (index >= 0) erase(index);
    return index >= 0;
  }
  void popBack() { erase(size() - 1); }
  // Erasing many elements one by one costs their number, not its square, when each leaves a gap (null) and the gaps are
  // closed at once. Until then nothing but these two, size() and operator[] may be used.
  void vacate(std::ptrdiff_t index) { std::exchange(data[std::size_t(index)], nullptr)->release(); }
  void closeGaps() { std::erase(data, nullptr); }
  void clear() {
    if (data.empty()) return;
    std::vector<T> old;
    old.swap(data);
    for (T object : old) object->release();
    old.clear();
    if (data.empty()) data.swap(old);  // keeps the capacity for the next filling
  }
  template <class Less>
  void stableSort(Less less) {
    if (!std::is_sorted(data.begin(), data.end(), less)) std::stable_sort(data.begin(), data.end(), less);
  }
  void reverse() { std::reverse(data.begin(), data.end()); }

 private:
  void retainAll() {
    for (T object : data) object->retain();
  }
  std::vector<T> data;
};

}  // namespace engine
